import { observer } from 'mobx-react-lite';
import { controlsOf } from '../../core/catalog/binding/values';
import { catalogText } from '../../core/texts/catalogTexts';
import { readableNumber } from '../../core/texts/readableNumber';
import { translate } from '../../core/texts/translate';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import {
  type CurvePoint,
  fixedNumbers,
  firstCurve,
  ownCurve,
  readCurve,
  sampleCurve,
  windowFor,
  writeCurve,
} from '../curve/curve';
import { type ChartLine, CurveChart } from '../curve/CurveChart';
import { editCurve } from '../curve/editCurve';
import { bindSetting, type KindProps } from './kind';
import { OwnCurveRow } from './OwnCurveRow';

/** The choice of a heating curve, with a chart if the catalog asks for one. */
export default observer(function CurveSetting(props: KindProps<'select'>) {
  const { object, control, title } = props;
  const navigator = useNavigator();
  const own = controlsOf(object).find((known) => known.kind === 'otc');
  const bound = bindSetting(props, control);
  const ownBound = own && bindSetting(props, own);
  const { value = '' } = bound;
  const points = ownBound && readCurve(ownBound.value);
  const name = control.options.find((option) => option.value === value)?.label;

  const choose = async () => {
    const first = own && !points?.length ? firstCurve(own) : undefined;
    const answer = await editCurve(navigator, {
      title,
      options: control.options,
      get curve() {
        return bound.value ?? '';
      },
      get points() {
        const known = ownBound && readCurve(ownBound.value);
        return known?.length ? known : first;
      },
      get isEnabled() {
        return bound.isEnabled;
      },
      limits: own,
    });
    if (!answer) return;
    const shaped = answer.points ?? (answer.curve === ownCurve ? first : undefined);
    if (shaped) ownBound?.set(writeCurve(shaped));
    if (answer.curve !== bound.value) bound.set(answer.curve);
  };

  const { curve } = control;
  const offset = curve?.offsetPath && object.valueAt(curve.offsetPath);
  const shift = typeof offset === 'number' ? offset : 0;
  return (
    <CommandOutline isBusy={bound.isBusy || !!ownBound?.isBusy} hasFailed={bound.hasFailed || ownBound?.hasFailed}>
      <Row
        title={title}
        value={name ?? (value === ownCurve && own ? translate('Own curve') : value)}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void choose()}
      />
      {curve && (
        <CurveChart
          label={`${title}: ${value}, ${readableNumber(String(shift))} °C`}
          {...linesFor(value, shift, points ?? [])}
          isInverted
          hasNames
        />
      )}
      {curve?.isInline && own && value === ownCurve && (
        <OwnCurveRow
          title={catalogText('settings.list.otcCustom')}
          description={catalogText('app.otcCustomShared')}
          bound={ownBound!}
          control={own}
        />
      )}
    </CommandOutline>
  );
});

/** All fixed curves, and the chosen one moved by the shift. */
function linesFor(value: string, shift: number, own: readonly CurvePoint[]) {
  const isOwn = value === ownCurve;
  const moved = own.map(({ outside, setpoint }) => ({ outside, setpoint: setpoint + shift }));
  const lines: ChartLine[] = fixedNumbers.map((name) => ({
    name,
    points: sampleCurve(name),
    isChosen: name === value && shift === 0,
  }));
  const chosen = { name: value, isChosen: true, isDashed: shift !== 0 };
  if (isOwn && moved.length) lines.push({ ...chosen, points: moved.toReversed() });
  else if (shift !== 0 && fixedNumbers.includes(value)) lines.push({ ...chosen, points: sampleCurve(value, shift) });
  return { lines, window: windowFor(isOwn ? moved : []) };
}
