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
import styles from './schema.module.css';
import SchemaChoicePage from './SchemaChoicePage';
import { SchemaFrame } from './SchemaFrame';
import { checkText, SchemaWork } from './schemaWork';

/** Shows the running object schema, and the one that applies after a restart. */
export default observer(function SchemaVersionPage({ checksAtOnce }: { checksAtOnce?: boolean }) {
  const { catalogs } = useApp();
  const work = useHolder(() => new SchemaWork(catalogs, checksAtOnce));
  const { active, pending, pointer } = catalogs;
  const status = work.checkResult && checkText(work.checkResult);
  return (
    <SchemaFrame title={translate('Schema version')} isBusy={work.isBusy}>
      {pointer && <Choices work={work} />}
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
      <Failure work={work} />
      {pointer && (
        <Section look="card" footer={pointer}>
          <Row
            title={
              <span className={styles.action}>{translate(work.isBusy ? 'Checking schema update' : 'Update')}</span>
            }
            description={status && <span role="status">{status}</span>}
            hidesChevron
            onPress={() => void work.check()}
            id="schema.update"
          />
        </Section>
      )}
    </SchemaFrame>
  );
});

/** The choice of a schema, and for developers of its channel. */
const Choices = observer(function Choices({ work }: { work: SchemaWork }) {
  const { catalogs, settings } = useApp();
  const navigator = useNavigator();
  const { selection, pointer, pending } = catalogs;
  const channel = channelOf(pointer);

  const pickChannel = async () => {
    const chosen = await showActions(navigator, {
      title: translate('Schema channel'),
      actions: channels.map((name) => ({ id: name, label: name, isDefault: name === channel })),
      cancel: translate('Cancel'),
    });
    if (chosen && chosen !== catalogs.chosenChannel) await work.changeChannel(chosen as Channel);
  };
  const choose = async () => {
    await navigator.push(SchemaChoicePage, {});
    work.forget();
  };

  const wanted = {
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
        value={wanted ?? (pending && catalogLabel(pending.catalog))}
        onPress={() => void choose()}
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
