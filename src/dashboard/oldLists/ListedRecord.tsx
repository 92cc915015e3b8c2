import { observer } from 'mobx-react-lite';
import { ControllerRow } from '../../controls/ControllerRow';
import { RecordRow } from '../../controls/RecordRow';
import { SystemRecord } from '../../core/model/records/systems';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { useServices } from '../../ui/services';
import { visitRecord } from '../visit';

interface ListedRecordProps {
  holder: ObjectHolder;
  /** The whole list that it stands in. */
  siblings: readonly ObjectHolder[];
}

/** An object in a list of the old cabinet; a tap opens it. */
export const ListedRecord = observer(function ListedRecord({ holder }: ListedRecordProps) {
  const services = useServices();
  const { record } = holder;
  const open = () => void visitRecord(services, record);
  return record instanceof SystemRecord ? (
    <ControllerRow record={record} onPress={open} />
  ) : (
    <RecordRow record={record} onPress={open} />
  );
});
