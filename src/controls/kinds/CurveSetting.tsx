import { observer } from 'mobx-react-lite';
import { controlsOf } from '../../core/catalog/binding/values';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { writeDecimal } from '../../ui/fields/number';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { type CurvePoint, fixedNumbers, ownCurve, readCurve, sampleCurve, windowFor } from '../curve/curve';
import { type ChartLine, CurveChart } from '../curve/CurveChart';
import { editCurve } from '../curve/editCurve';
import { bindSetting, type KindProps } from './kind';
import { type OwnCurveSetting, ownCurvePoints } from './ownCurvePoints';
import { OwnCurveRow } from './OwnCurveRow';

/** The choice of a heating curve, with a chart if the catalog asks for one. */
export default observer(function CurveSetting(props: KindProps<'select'>) {
  const { object, control, title } = props;
  const navigator = useNavigator();
  const bound = bindSetting(props, control);
  const ownControl = controlsOf(object).find((other) => other.kind === 'otc');
  const ownSetting = ownControl && { control: ownControl, bound: bindSetting(props, ownControl) };
  const { value: curveNumber = '' } = bound;
  const name = control.options.find(({ value }) => value === curveNumber)?.label;
  const { curve } = control;
  const offset = curve?.offsetPath && object.valueAt(curve.offsetPath);
  const shift = typeof offset === 'number' ? offset : 0;
  return (
    // The choice and the own curve each have an outline, since one can be refused and the other one saved.
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <CommandOutline isBusy={Boolean(ownSetting?.bound.isBusy)} hasFailed={ownSetting?.bound.hasFailed}>
        <Row
          title={title}
          value={name ?? (curveNumber === ownCurve && ownSetting ? translate('Own curve') : curveNumber)}
          isDisabled={!bound.isEnabled}
          whyNot={bound.whyNot}
          onPress={() => void chooseCurve(navigator, props, ownSetting)}
        />
        {curve && (
          <CurveChart
            label={`${translate('PZA')}: ${curveNumber}, ${writeDecimal(shift)} °C`}
            {...shiftedLines(curveNumber, shift, readCurve(ownSetting?.bound.value))}
            isInverted
            hasNames
            isSmall
          />
        )}
        {curve?.isInline && ownSetting && curveNumber === ownCurve && (
          <OwnCurveRow
            {...ownSetting}
            title={catalogText('settings.list.otcCustom')}
            description={catalogText('app.otcCustomShared')}
          />
        )}
      </CommandOutline>
    </CommandOutline>
  );
});

/** Lets the user choose a curve and edit his own one, and saves what he has changed. */
async function chooseCurve(
  navigator: AppNavigator,
  props: KindProps<'select'>,
  ownSetting: OwnCurveSetting | undefined,
): Promise<void> {
  const { control, title } = props;
  const bound = bindSetting(props, control);
  const ownPoints = ownSetting && ownCurvePoints(ownSetting);
  const answer = await editCurve(navigator, {
    title,
    options: control.options,
    // These are getters, since the controller can change the curves while the page is open.
    get curve() {
      return bound.value ?? '';
    },
    get points() {
      return ownPoints?.current;
    },
    get isEnabled() {
      return bound.isEnabled;
    },
    limits: ownSetting?.control,
  });
  if (!answer) return;
  const { curve, points } = answer;
  const newPoints = points || curve === ownCurve ? ownPoints?.pointsToSave(points) : undefined;
  if (!ownSetting || !newPoints) {
    if (curve !== bound.value) bound.set(curve);
  } else if (curve === bound.value) {
    ownSetting.bound.set(newPoints);
  } else {
    // In one command: if only the points were refused, the heating would follow an empty curve.
    const writeWith = { path: ownSetting.control.path, values: new Map([[curve, newPoints]]) };
    bindSetting(props, { ...control, writeWith }).set(curve);
  }
}

/** All fixed curves, and the chosen one moved by the shift. */
function shiftedLines(curveNumber: string, shift: number, ownPoints: readonly CurvePoint[]) {
  const isOwn = curveNumber === ownCurve;
  const shiftedPoints = ownPoints.map(({ outside, setpoint }) => ({ outside, setpoint: setpoint + shift }));
  const lines: ChartLine[] = fixedNumbers.map((name) => ({
    name,
    points: sampleCurve(name),
    isChosen: name === curveNumber && shift === 0,
  }));
  const chosenLine = { name: curveNumber, isChosen: true, isDashed: shift !== 0 };
  if (isOwn && shiftedPoints.length) lines.push({ ...chosenLine, points: shiftedPoints.toReversed() });
  else if (shift !== 0 && fixedNumbers.includes(curveNumber))
    lines.push({ ...chosenLine, points: sampleCurve(curveNumber, shift) });
  return { lines, window: windowFor(isOwn ? shiftedPoints : []) };
}
