import { observer } from 'mobx-react-lite';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { stateTextColour } from '../../core/model/stateColours';
import { useApp } from '../../ui/appContext';
import { luminance, readableOnWhite } from '../../ui/theme/colours';

/** How an object of the old cabinet is, in the colour of its state. On light pages a pale one is darkened. */
export const StateName = observer(function StateName({ record }: { record: ObjectRecord }) {
  const { theme } = useApp();
  const colour = stateTextColour(record, theme.isDark);
  const isPale = !theme.isDark && luminance(colour) > 0.5;
  return <span style={{ color: isPale ? readableOnWhite(colour) : colour }}>{record.stateName.trim()}</span>;
});
