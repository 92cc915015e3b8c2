import { observer } from 'mobx-react-lite';
import { ownCurve } from '../../../controls/curve/curve';
import type { Bound } from '../../../core/bound';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { chooseCurve, curveColours } from './chooseCurve';

interface CurveRowProps {
  bound: Bound<number>;
  /** The colour of the chosen curve. */
  colour?: string;
  /** A programme whose own curve is offered too. */
  programme?: ObjectRecord;
  needsConnection?: boolean;
  id: string;
}

/** Chooses a heating curve by its number. */
export const CurveRow = observer(function CurveRow(props: CurveRowProps) {
  const { bound, colour = curveColours.limit, programme, ...row } = props;
  const navigator = useNavigator();
  const curve = bound.value;
  return (
    <PickerRow
      {...row}
      title={translate('Curve number')}
      value={curveName(curve)}
      bound={bound}
      pick={() => chooseCurve(navigator, { curve, colour, programme })}
    />
  );
});

function curveName(curve: number | undefined): string {
  if (curve === undefined) return '--';
  return String(curve) === ownCurve ? translate('Own curve') : translate('curve ') + curve;
}
