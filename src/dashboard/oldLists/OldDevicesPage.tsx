import { observer } from 'mobx-react-lite';
import { showRecord } from '../../controls/showRecord';
import type { JsonMap } from '../../core/json/json';
import { ObjectPages } from '../../core/lists/oldLists';
import { deviceAddressLabel } from '../../core/model/deviceAddress';
import { kindName, objectIcon } from '../../core/model/kinds';
import { parseObjectRecord } from '../../core/model/records/parse';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { ProgressLine } from '../../ui/states/ProgressLine';

const devices: JsonMap = { is_hidden: false, local_id_object_type: [2], local_id_object_group: [0, 1, 2] };

/** The devices of an account in the old cabinet. */
export default observer(function OldDevicesPage() {
  const { oldCabinet, access } = useApp();
  const navigator = useNavigator();
  const { list } = useHolder(() => {
    const list = new ObjectPages(oldCabinet, 'list', () => devices);
    return { list, open: () => void list.refresh(), close: () => list.close() };
  });
  return (
    <PageFrame>
      <ProgressLine isBusy={list.isLoading || list.isLoadingMore} />
      <Section>
        {list.visible.map((json) => {
          const record = parseObjectRecord(json);
          return (
            <Row
              key={record.id}
              id={`object.${record.id}`}
              leading={<Icon name={objectIcon(record) ?? ''} />}
              title={record.name}
              value={deviceAddressLabel(record) ?? kindName(record)}
              onPress={() => void showRecord(navigator, record)}
            />
          );
        })}
        {list.hasMore && !list.failure && <Row title={translate('More')} onPress={() => void list.loadMore()} />}
        {!!list.failure && (
          <Row title={access.failureText(list.failure)} value={translate('Retry')} onPress={() => void list.retry()} />
        )}
      </Section>
    </PageFrame>
  );
});
