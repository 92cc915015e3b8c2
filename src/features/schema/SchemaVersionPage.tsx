import { observer } from 'mobx-react-lite';
import { type CatalogVersion, catalogLabel } from '../../core/catalog/catalogVersions';
import { type Channel, channelOf, channels } from '../../core/catalog/pointer';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { timeText } from '../../ui/dates/timeText';
import { showActions } from '../../ui/dialogs/showActions';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { Failure } from './Failure';
import { checkText, SchemaActions } from './schemaActions';
import SchemaChoicePage from './SchemaChoicePage';
import { SchemaFrame } from './SchemaFrame';

/** Shows the running object schema, and the one that applies after a restart. */
export default observer(function SchemaVersionPage({ checksAtOnce }: { checksAtOnce?: boolean }) {
  const { catalogs } = useApp();
  const actions = useHolder(() => new SchemaActions(catalogs, checksAtOnce));
  const { active, pending, pointerAddress } = catalogs;
  const checkMessage = actions.checkResult && checkText(actions.checkResult);
  return (
    <SchemaFrame title={translate('Schema version')} isBusy={actions.isBusy}>
      {pointerAddress && <Choices actions={actions} />}
      {active && (
        <Version
          title={translate('Active schema')}
          version={active}
          source={
            active.pointer
              ? `${translate('Schema downloaded from server')} · ${channelOf(active.pointer)}`
              : translate('Schema built into the app')
          }
          id="schema.active"
        />
      )}
      {pending && catalogs.hasPendingChange && (
        <Version
          title={translate('Schema after restart')}
          version={pending}
          note={translate('Schema applies after app restart')}
          source={pending.pointer ? channelOf(pending.pointer) : 'bundled'}
          id="schema.pending"
        />
      )}
      <Failure actions={actions} />
      {pointerAddress && (
        <Section look="card" footer={pointerAddress}>
          <Row
            title={translate(actions.isBusy ? 'Checking schema update' : 'Update')}
            isAction
            description={checkMessage && <span role="status">{checkMessage}</span>}
            hidesChevron
            onPress={() => void actions.check()}
            id="schema.update"
          />
        </Section>
      )}
    </SchemaFrame>
  );
});

/** The choice of a schema, and for developers of its channel. */
const Choices = observer(function Choices({ actions }: { actions: SchemaActions }) {
  const { catalogs, settings } = useApp();
  const navigator = useNavigator();
  const { selection, pointerAddress, pending } = catalogs;
  const channel = channelOf(pointerAddress);

  const pickChannel = async () => {
    const chosenName = await showActions(navigator, {
      title: translate('Schema channel'),
      actions: channels.map((name) => ({ id: name, label: name, isDefault: name === channel })),
      cancelLabel: translate('Cancel'),
    });
    if (chosenName && chosenName !== catalogs.chosenChannel) await actions.changeChannel(chosenName as Channel);
  };
  const chooseSchema = async () => {
    await navigator.push(SchemaChoicePage, {});
    actions.clearResult();
  };

  const selectionText = {
    auto: translate('Follow schema channel'),
    bundled: translate('Schema built into the app'),
  }[selection];
  return (
    <Section look="card">
      {settings.current.debugEnabled && (
        <Row
          title={translate('Schema channel')}
          description={translate('Schema channel description')}
          value={channel}
          onPress={() => void pickChannel()}
          id="schema.channel"
        />
      )}
      <Row
        title={translate('Choose schema')}
        value={selectionText ?? (pending && catalogLabel(pending.catalog))}
        onPress={() => void chooseSchema()}
        id="schema.choose"
      />
    </Section>
  );
});

interface VersionProps {
  title: string;
  version: CatalogVersion;
  note?: string;
  source: string;
  id: string;
}

const Version = observer(function Version({ title, version: { catalog }, note, source, id }: VersionProps) {
  return (
    <Section look="card" title={title}>
      <Row title={translate('Build revision')} value={catalogLabel(catalog)} description={note} id={id} />
      <Row title={translate('Built')} value={timeText('moment', toDisplayTime(catalog.revision.builtAt))} />
      <Row title={translate('Source')} value={source} />
    </Section>
  );
});
