import { observer } from 'mobx-react-lite';
import { fixedNumbers, ownCurve, sampleKnownPart } from '../../../controls/curve/curve';
import { type ChartLine, CurveChart } from '../../../controls/curve/CurveChart';
import { controllerGenerationOf, hasFeature } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { programmeCurve } from './programmeCurve';

const chartWindow = { outside: [-45, 20], setpoint: [0, 120] } as const;

interface CurvesChartProps {
  label: string;
  /** The programme whose own curve is drawn too. Only with it, the curves have their numbers. */
  programme?: ObjectRecord;
  /** The colour of a highlighted curve; undefined for others. */
  colourOf: (curve: string) => string | undefined;
}

/** All heating curves of a controller of the old cabinet. */
export const CurvesChart = observer(function CurvesChart({ label, programme, colourOf }: CurvesChartProps) {
  const lineOf = (name: string, points: ChartLine['points']): ChartLine => {
    const colour = colourOf(name);
    return { name, points, isChosen: !!colour, colour };
  };
  const lines = fixedNumbers.map((name) => lineOf(name, sampleKnownPart(name)));
  const hasOwnCurve =
    programme && hasFeature(programme, 'extendedCircuits') && controllerGenerationOf(programme) !== 'Dune';
  const ownPoints = hasOwnCurve ? programmeCurve(programme) : [];
  if (ownPoints.length)
    lines.push({ ...lineOf(ownCurve, ownPoints.toReversed()), label: translate('Own curve'), isDashed: true });
  return (
    <CurveChart label={label} window={chartWindow} isInverted lines={lines} hasNames={!!programme} id="curves.chart" />
  );
});
