import { observer } from 'mobx-react-lite';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { stateTextColour } from '../../core/model/stateColours';
import { useApp } from '../../ui/appContext';
import { luminance, readableOnDark, readableOnWhite } from '../../ui/theme/colours';

/** An object's state in its colour, which is adjusted if it would be unreadable. */
export const StateName = observer(function StateName({ record }: { record: ObjectRecord }) {
  const { theme } = useApp();
  const colour = stateTextColour(record, theme.isDark);
  const onLight = luminance(colour) > 0.5 ? readableOnWhite(colour) : colour;
  return <span style={{ color: theme.isDark ? readableOnDark(colour) : onLight }}>{record.stateName.trim()}</span>;
});
