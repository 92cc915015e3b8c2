import { observer } from 'mobx-react-lite';
import { askToRemove, mayRemove } from '../../controls/old/askToRemove';
import type { HolderProps } from '../../controls/showRecord';
import { Commands } from '../../core/api/commands';
import { isKind } from '../../core/model/kinds';
import { DeviceRecord } from '../../core/model/records/devices';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { renameRecord } from '../../core/objects/renameRecord';
import { translate } from '../../core/texts/translate';
import { limitText } from '../../ui/fields/inputFilters';
import { localBound } from '../../ui/fields/localBound';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder, useIsCovered } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './EditPage.module.css';
import { DeviceFacts } from './parts/DeviceFacts';
import { RecordScope } from './parts/RecordScope';

interface EditPageProps extends HolderProps {
  close: (isRemoved?: boolean) => void;
}

const nameLimit = limitText({ characters: 32 });

/** Renames or removes an old-cabinet object. A new name is sent when the user leaves the page or the app. */
export const EditPage = observer(function EditPage({ holder, close }: EditPageProps) {
  const services = useServices();
  const isCovered = useIsCovered();
  const { names, leave } = useHolder(() => {
    const { record } = holder;
    const hasName = !isKind(record, 'keyFob') && !isKind(record, 'touchKey');
    const names = (hasName ? holder.channels : []).map((channel) => {
      const { name } = channel;
      return { channel, sent: name, text: localBound(name) };
    });
    let isRemoved = false;
    const save = (isLeft: boolean) => {
      for (const name of isRemoved ? [] : names) {
        const { channel, sent, text } = name;
        const { value } = text;
        // An empty name is sent only when the user goes back: otherwise, he may be about to type a new one.
        if (value === sent || (!value && !isLeft)) continue;
        name.sent = value;
        void renameRecord(new Commands(services.app.oldCabinet), channel, value).then((isTaken) => {
          // The field still holds a name that was refused in the background: it is sent again when the page closes.
          if (!isTaken && name.sent === value) name.sent = sent;
        });
      }
    };
    let stopListening = () => {};
    return {
      names,
      open: () => {
        // Half a name does no harm, as the rest follows, while an unsent one is lost if the phone kills the app.
        stopListening = services.app.foreground.beforePause(() => save(false));
      },
      leave: () => {
        isRemoved = true;
        close(true);
      },
      close: () => {
        stopListening();
        save(!isCovered());
      },
    };
  });
  const remove = async () => {
    if (await askToRemove(services, holder)) leave();
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Settings')} />}>
      <RecordScope holder={holder}>
        <DeviceFacts holder={holder} />
        {names.map((name) => (
          <Section key={name.channel.id} title={translate(nameTitle(name.channel))} look="card">
            <TextField
              look="row"
              placeholder={translate('Name')}
              value={name.text.value}
              onChange={(typed) => name.text.set(typed)}
              onGiveUp={() => name.text.set(name.sent)}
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
  if (!isKind(record, 'modbusThermostat') || !(record instanceof DeviceRecord)) return 'Name';
  return record.channelIndex === 1 ? 'Имя канала «Воздух»' : 'Имя канала «Пол»';
}
