import { observer } from 'mobx-react-lite';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { stateTextColour } from '../../core/model/old/stateColours';
import { useApp } from '../../ui/appContext';
import { textColour } from './textColour';

/** An object's state in its colour, which is adjusted if it would be unreadable. */
export const StateName = observer(function StateName({ record }: { record: ObjectRecord }) {
  const { isDark } = useApp().theme;
  return <span style={{ color: textColour(stateTextColour(record, isDark), isDark) }}>{record.stateName.trim()}</span>;
});
