import { observer } from 'mobx-react-lite';
import { catalogLabel } from '../../core/catalog/catalogVersions';
import { channelOf } from '../../core/catalog/pointer';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { timeText } from '../../ui/dates/timeText';
import { showAlert } from '../../ui/dialogs/showAlert';
import { Icon } from '../../ui/icons/Icon';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { Failure } from './Failure';
import styles from './schema.module.css';
import { checkText, reasonText, SchemaActions } from './schemaActions';
import { SchemaFrame } from './SchemaFrame';
import { type SchemaEntry, SchemaList } from './schemaList';

/** Pins one schema, or follows the channel. The choice takes effect after a restart. */
export default observer(function SchemaChoicePage() {
  const { catalogs } = useApp();
  const actions = useHolder(() => new SchemaActions(catalogs));
  const list = useHolder(() => new SchemaList(catalogs));
  const { builtIn, pointerAddress, selection } = catalogs;
  const { history } = list;
  const channel = channelOf(pointerAddress);
  return (
    <SchemaFrame title={translate('Choose schema')} isBusy={actions.isBusy} isLoading={history.state === 'loading'}>
      <p className={styles.note}>{translate('Schema selection description')}</p>
      <Section look="card">
        <Row
          title={translate('Follow schema channel')}
          value={channel}
          description={actions.checkResult && checkText(actions.checkResult)}
          leading={<Mark isSelected={selection === 'auto'} />}
          hidesChevron
          onPress={() => void actions.followChannel()}
          id="schema.auto"
        />
      </Section>
      <Failure actions={actions} />
      {builtIn && (
        <Section look="card" title={translate('Bundled schema')}>
          <Row
            title={catalogLabel(builtIn)}
            description={dateText(builtIn.revision.builtAt)}
            leading={<Mark isSelected={selection === 'bundled'} />}
            hidesChevron
            onPress={() => void actions.run(() => catalogs.select('bundled'))}
            id="schema.bundled"
          />
        </Section>
      )}
      <Section look="card" title={`${translate('Channel schemas')} · ${channel}`}>
        {list.entries.map((entry) => (
          <EntryRow key={entry.hash} entry={entry} actions={actions} />
        ))}
        <Row
          title={translate('Refresh schema list')}
          isAction
          description={history.state === 'failed' && translate('Schema history failed', reasonText(history.error))}
          hidesChevron
          onPress={() => void (history.state !== 'loading' && history.load())}
          id="schema.refresh"
        />
      </Section>
    </SchemaFrame>
  );
});

const EntryRow = observer(function EntryRow({ entry, actions }: { entry: SchemaEntry; actions: SchemaActions }) {
  const { catalogs } = useApp();
  const navigator = useNavigator();
  const { hash, label, builtAt, isStored, published, isUsable } = entry;

  const selectEntry = () => (isStored || !published ? catalogs.select(hash) : catalogs.install(published));
  const remove = async () => {
    const choice = await showAlert(navigator, {
      title: translate('Delete downloaded schema'),
      text: translate('Delete schema confirmation', label),
      actions: [
        { id: 'cancel', label: translate('Cancel') },
        { id: 'delete', label: translate('Delete'), isDestructive: true },
      ],
    });
    if (choice === 'delete') await actions.run(() => catalogs.remove(hash));
  };

  const availability = isStored
    ? translate('Schema downloaded from server')
    : isUsable
      ? translate('Download and select schema')
      : translate('Schema needs app update', published?.minAppVersion ?? '');
  return (
    <Row
      title={label}
      description={
        <>
          {dateText(builtAt)}
          <br />
          {availability}
        </>
      }
      leading={<Mark isSelected={catalogs.selection === hash} />}
      trailing={
        isStored ? (
          <div className={styles.remove}>
            <Button
              kind="round"
              icon="qelvo-icon-trash-can"
              label={translate('Delete downloaded schema')}
              onPress={() => void remove()}
              id={`schema.delete.${hash}`}
            />
          </div>
        ) : (
          <div className={styles.availability}>
            {isUsable ? (
              <Icon name="assets/icons/update_app.svg" label={translate('Download and select schema')} />
            ) : (
              <Icon name="alert" label={translate('Update the app')} />
            )}
          </div>
        )
      }
      hidesChevron
      onPress={isUsable ? () => void actions.run(selectEntry) : undefined}
      id={`schema.${hash}`}
    />
  );
});

const Mark = observer(function Mark({ isSelected }: { isSelected: boolean }) {
  return (
    <div className={styles.mark}>
      {isSelected && <Icon name="check" size={20} label={translate('Selected schema')} />}
    </div>
  );
});

const dateText = (date: Date | undefined) => date && timeText('moment', toDisplayTime(date));
