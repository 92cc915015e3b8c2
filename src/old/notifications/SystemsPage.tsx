import { observer } from 'mobx-react-lite';
import { ConnectionLegend } from '../../controls/old/ConnectionLegend';
import { isSystem, systemPages } from '../../controls/old/pickSystem';
import { PickList } from '../../controls/picker/PickList';
import type { JsonMap } from '../../core/json/json';
import { controllerTitles } from '../../core/model/old/controllerNames';
import { SystemRecord } from '../../core/model/old/records/systems';
import { isOwnTarget } from '../../core/model/old/trustedUser';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { StatusDot } from '../../ui/basics/StatusDot';
import { TitleBar } from '../../ui/frames/TitleBar';
import { longPressHandlers } from '../../ui/lists/longPressHandlers';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { Selection } from '../../ui/lists/selection';
import { useRefresh } from '../../ui/lists/useRefresh';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './notifications.module.css';

const TypesPage = lazy(() => import('./TypesPage'));

const readSystem = (json: JsonMap) => new SystemRecord(json);

/** Only the owner can change a controller's notifications. */
const canConfigure = (system: SystemRecord) => isSystem(system.json) && isOwnTarget(system);

interface SystemRowProps {
  system: SystemRecord;
  title: string;
  selection: Selection<SystemRecord>;
  onOpen: () => void;
}

const SystemRow = observer(function SystemRow({ system, title, selection, onOpen }: SystemRowProps) {
  const content = { title, id: `system.${system.id}` };
  const statusDot = <StatusDot state={system.connectionStatus === 1 ? 'online' : 'offline'} />;
  return selection.isOn ? (
    <CheckRow
      {...content}
      trailing={statusDot}
      isChecked={selection.has(system)}
      onChange={() => selection.toggle(system)}
    />
  ) : (
    <div {...longPressHandlers(() => selection.begin(system))}>
      <Row {...content} trailing={statusDot} onPress={onOpen} />
    </div>
  );
});

/** Lets the user choose the controllers whose notifications to set: one, or several after a long press. */
export default observer(function SystemsPage() {
  const { app, navigator } = useServices();
  const list = useHolder(() => systemPages(app.oldCabinet));
  const refresh = useRefresh(list);
  const selection = useHolder(() => new Selection(() => list.items.map(readSystem).filter(canConfigure)));
  const { isOn, items } = selection;

  const open = (systems: readonly SystemRecord[]) => void navigator.push(TypesPage, { systems });
  const continueButton = isOn && (
    <Button
      kind="text"
      label={translate('Continue')}
      isDisabled={!items.length}
      onPress={() => open(items)}
      id="notifications.systems.continue"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Settings')} action={continueButton} />}>
      <PullToRefresh onRefresh={refresh}>
        <PickList
          list={list}
          onRetry={() => list.retry()}
          isOffered={(json) => canConfigure(readSystem(json))}
          textOf={(json) => `${readSystem(json).name}\n${readSystem(json).ident ?? ''}`}
          emptyText={translate('No suitable object')}
          header={
            <>
              <p className={styles.hint}>{translate('notifications.holdForSeveral')}</p>
              <ConnectionLegend />
            </>
          }
        >
          {(found) => {
            const systems = found.map(readSystem);
            const titles = controllerTitles(systems);
            return (
              <Section look="card">
                {systems.map((system, at) => (
                  <div key={system.id}>
                    <SystemRow
                      system={system}
                      title={titles[at]!}
                      selection={selection}
                      onOpen={() => open([system])}
                    />
                  </div>
                ))}
              </Section>
            );
          }}
        </PickList>
      </PullToRefresh>
    </PageFrame>
  );
});
