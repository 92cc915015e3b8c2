import { observer } from 'mobx-react-lite';
import { type ComponentType, createElement } from 'react';
import type { HolderProps } from '../../controls/old/showRecord';
import { Loading } from '../../core/loading';
import { isKind, kindOf } from '../../core/model/old/kinds';
import { DeviceRecord } from '../../core/model/old/records/devices';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { ScriptReferenceRecord } from '../../core/model/old/records/programmes';
import { holderOf } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { preload } from '../../ui/navigation/lazy';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { type Services, useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { EditPage } from './EditPage';
import { viewOf } from './kindViews';
import styles from './ObjectWindow.module.css';
import { ObjectTitle } from './parts/ObjectTitle';
import { RecordScope } from './parts/RecordScope';
import { ReferencedScripts } from './scripts/ReferencedScripts';
import { SettingsSkeleton } from './SettingsSkeleton';

interface ObjectWindowProps {
  record: ObjectRecord;
  /** Replaces the view of the object's kind. */
  Content?: ComponentType<HolderProps>;
  /** Replaces the object's name, for a page of some of its settings. */
  title?: string;
  close: () => void;
}

/** The page of an old-cabinet object with its settings. */
export default function ObjectWindow(props: ObjectWindowProps) {
  const { record } = props;
  if (!(record instanceof ScriptReferenceRecord)) return <RecordWindow {...props} />;
  return (
    <ReferencedScripts reference={record}>
      {(found) => <RecordWindow {...props} record={found} referenceName={record.name} />}
    </ReferencedScripts>
  );
}

interface RecordWindowProps extends ObjectWindowProps {
  /** The name of the reference that led here, in case the object has none. */
  referenceName?: string;
}

/** Polls the cloud for the object while the page is open. */
const RecordWindow = observer(function RecordWindow(props: RecordWindowProps) {
  const { record: listedRecord, referenceName = '', Content, title, close } = props;
  const services = useServices();
  const { navigator } = services;
  const { objects, removal } = services.hub;
  const { holder, initialLoad, hadOwnSettings } = useHolder(() => {
    const holder = holderOf(objects, listedRecord);
    const initialLoad = new Loading(() => holder.reload());
    let stopPolling = () => {};
    // A page above this one can delete the object too, or give it back to the user who shares it.
    const stopListening = removal.onDeleted((id) => id === holder.id && close());
    return {
      holder,
      initialLoad,
      // A copy from another object's JSON can lack settings, which must not be edited before they have loaded.
      hadOwnSettings: holder.hasOwnRecord && !holder.isMissingAirChannel,
      open: () => {
        void initialLoad.load().then(() => remindOfBattery(initialLoad.value, services));
        stopPolling = holder.follow();
        void preload(viewOf(listedRecord));
      },
      close: () => {
        stopPolling();
        stopListening();
        initialLoad.close();
      },
    };
  });
  const { record } = holder;
  const openEditor = async () => {
    if (await navigator.push(EditPage, { holder })) close();
  };
  const isKnownKind = kindOf(record).kindNames.length > 0;
  const action = isKnownKind && !title && (
    <Button kind="text" label={translate('Change')} onPress={() => void openEditor()} id="object.change" />
  );

  const hasSettings = hadOwnSettings || !!initialLoad.value || (initialLoad.state === 'failed' && holder.hasOwnRecord);
  const content =
    isKnownKind && hasSettings ? (
      createElement(Content ?? viewOf(record), { holder })
    ) : (
      <MissingSettings initialLoad={initialLoad} />
    );
  return (
    <PageFrame
      bar={
        <TitleBar
          title={title ?? <ObjectTitle record={record} name={holder.name || referenceName} />}
          action={action}
        />
      }
    >
      <PullToRefresh onRefresh={() => holder.reloadForUser()}>
        <OfflineNote isShown={holder.isLost} />
        {!title && <Controller record={record} />}
        {record.ownerEmail && !record.hasFullAccess && (
          <p className={styles.note}>{translate('record.viewOnly', record.ownerEmail)}</p>
        )}
        <RecordScope holder={holder}>
          <div className={styles.content}>{content}</div>
        </RecordScope>
      </PullToRefresh>
    </PageFrame>
  );
});

/** The controller of an object, with its serial number. */
const Controller = observer(function Controller({ record }: { record: ObjectRecord }) {
  const { id, systemId, systemName, systemIdent } = record;
  const isProgramme = isKind(record, 'programme');
  if (!isProgramme && (!systemName || systemId === id)) return null;
  return (
    <p className={styles.controller} data-testid="object.controller">
      {isProgramme ? (
        <>
          {translate('Controller')}: <b>{systemName || translate('wait...')}</b>
          <br />
          {translate('S/N')}: <b>{systemIdent || translate('wait...')}</b>
        </>
      ) : (
        [systemName, systemIdent].filter(Boolean).join(' · ')
      )}
    </p>
  );
});

/** The content until the object's settings have loaded, and if this version of the app doesn't know its kind. */
const MissingSettings = observer(function MissingSettings({ initialLoad }: { initialLoad: Loading<ObjectRecord> }) {
  const { access } = useApp();
  const { state, value, error } = initialLoad;
  if (state === 'failed')
    return (
      <EmptyState
        icon="alert"
        title={access.failureText(error)}
        onRetry={() => void initialLoad.load()}
        retryId="object.retry"
      />
    );
  if (!value) return <SettingsSkeleton />;
  return <EmptyState icon="qci-update-service" title={translate('Обновите приложение!')} />;
});

const emptyBattery = 1;

async function remindOfBattery(record: ObjectRecord | undefined, services: Services) {
  if (!(record instanceof DeviceRecord) || record.powerQuality !== emptyBattery) return;
  const { remindOfBatteries } = await import('../../controls/old/remindOfBatteries');
  await remindOfBatteries(services);
}
