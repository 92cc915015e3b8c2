import { observer } from 'mobx-react-lite';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import type { JsonMap } from '../../core/json/json';
import { ObjectPages } from '../../core/lists/old/oldLists';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { SystemRecord } from '../../core/model/old/records/systems';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { StatusDot } from '../../ui/basics/StatusDot';
import { TitleBar } from '../../ui/frames/TitleBar';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { PickList } from '../picker/PickList';
import { ConnectionLegend } from './ConnectionLegend';

/**
 * Lets the user choose a controller of the old cabinet and continues with `next`. If that resolves to undefined, he can
 * choose again.
 */
export async function pickSystem<T>(
  navigator: AppNavigator,
  next: (system: SystemRecord) => Promise<T | undefined>,
): Promise<T | undefined> {
  const answer = await navigator.push(SystemPicker, { next });
  return answer as T | undefined;
}

interface SystemPickerProps {
  next: (system: SystemRecord) => Promise<unknown>;
  close: (answer?: unknown) => void;
}

/** The query for controllers that aren't hidden. */
export const systemsQuery: JsonMap = { local_id_object_type: [0], local_id_object_group: [0], is_hidden: false };

const systemsPerPage = 80;

/** The controllers to choose from. */
export const systemPages = (oldCabinet: OldCabinetClient) =>
  new ObjectPages(oldCabinet, 'list', systemsQuery, [], systemsPerPage);

/** The cloud can also list other objects. */
export function isSystem(json: JsonMap): boolean {
  const record = parseObjectRecord(json);
  return record instanceof SystemRecord && !record.isHidden;
}

const SystemPicker = observer(function SystemPicker({ next, close }: SystemPickerProps) {
  const { oldCabinet } = useApp();
  const list = useHolder(() => systemPages(oldCabinet));
  const choose = async (system: SystemRecord) => {
    const answer = await next(system);
    if (answer !== undefined) close(answer);
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Select system')} />}>
      <PickList
        list={list}
        onRetry={() => list.retry()}
        isOffered={isSystem}
        textOf={(json) => `${new SystemRecord(json).name}\n${new SystemRecord(json).ident ?? ''}`}
        emptyText={translate('No suitable object')}
        emptyHint={translate('picker.noSystem')}
        header={<ConnectionLegend />}
      >
        {(found) => (
          <Section look="card">
            {found
              .map((json) => new SystemRecord(json))
              .map((system) => (
                <Row
                  key={system.id}
                  leading={<StatusDot state={system.connectionStatus === 1 ? 'online' : 'offline'} />}
                  title={system.name}
                  description={system.ident}
                  onPress={() => void choose(system)}
                  id={`system.${system.id}`}
                />
              ))}
          </Section>
        )}
      </PickList>
    </PageFrame>
  );
});
