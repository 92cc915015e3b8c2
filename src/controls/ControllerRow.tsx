import type { SystemRecord } from '../core/model/records/systems';
import { RecordRow } from './RecordRow';

interface ControllerRowProps {
  record: SystemRecord;
  onPress: () => void;
}

/** A controller of the old cabinet in a list. */
export function ControllerRow({ record, onPress }: ControllerRowProps) {
  return <RecordRow record={record} onPress={onPress} />;
}
