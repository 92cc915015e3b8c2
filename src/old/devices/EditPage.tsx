import { observer } from 'mobx-react-lite';
import { askToRemove, mayRemove } from '../../controls/old/askToRemove';
import type { HolderProps } from '../../controls/old/showRecord';
import { isKind } from '../../core/model/old/kinds';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { limitText } from '../../ui/fields/inputFilters';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder, useIsCovered } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './EditPage.module.css';
import { NameEditor } from './nameEditor';
import { DeviceFacts } from './parts/DeviceFacts';
import { RecordScope } from './parts/RecordScope';
import { isAirChannel } from './thermostat/channels';

interface EditPageProps extends HolderProps {
  close: (isRemoved?: boolean) => void;
}

const nameLimit = limitText({ characters: 32 });

/** Renames or removes an old-cabinet object. A new name is sent when the user leaves the page or the app. */
export const EditPage = observer(function EditPage({ holder, close }: EditPageProps) {
  const services = useServices();
  const isCovered = useIsCovered();
  const editor = useHolder(() => new NameEditor(holder, services.app, isCovered));
  const remove = async () => {
    if (!(await askToRemove(services, holder))) return;
    editor.discard();
    close(true);
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Settings')} />}>
      <RecordScope holder={holder}>
        <DeviceFacts holder={holder} />
        {editor.names.map((name) => (
          <Section key={name.channel.id} title={translate(nameTitle(name.channel))} look="card">
            <TextField
              look="row"
              placeholder={translate('Name')}
              value={name.typedName.value}
              onChange={(text) => name.typedName.set(text)}
              onGiveUp={() => name.typedName.set(name.sentName)}
              filter={nameLimit}
              onEnter={(input) => input.blur()}
              enterKeyHint="done"
              autoComplete="off"
              needsConnection
              id="object.name"
            />
          </Section>
        ))}
        {mayRemove(holder) && (
          <div className={styles.removal}>
            <Section look="card">
              <Row
                title={translate('Remove')}
                isDestructive
                hidesChevron
                needsConnection={!isKind(holder.record, 'system')}
                onPress={() => void remove()}
                id="object.remove"
              />
            </Section>
          </div>
        )}
      </RecordScope>
    </PageFrame>
  );
});

function nameTitle({ record }: ObjectHolder): string {
  if (!isKind(record, 'modbusThermostat')) return 'Name';
  return isAirChannel(record) ? 'Имя канала «Воздух»' : 'Имя канала «Пол»';
}
