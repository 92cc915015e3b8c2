import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import type { CurveControl } from '../../core/catalog/controls';
import type { Json } from '../../core/json/json';
import { pluralText, translate } from '../../core/texts/translate';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import type { RowContent } from '../../ui/rows/RowFrame';
import { defaultCurve, ownCurve, readCurve, writeCurve } from '../curve/curve';
import { editCurve } from '../curve/editCurve';

interface OwnCurveRowProps extends Pick<RowContent, 'description'> {
  title: string;
  bound: Bound<Json>;
  control: CurveControl;
}

/** Shows how many points the own curve has, and opens their editor. */
export const OwnCurveRow = observer(function OwnCurveRow({ title, description, bound, control }: OwnCurveRowProps) {
  const navigator = useNavigator();
  const count = readCurve(bound.value).length;
  const edit = async () => {
    const initialPoints = defaultCurve(control);
    const answer = await editCurve(navigator, {
      title,
      curve: ownCurve,
      get points() {
        const points = readCurve(bound.value);
        return points.length ? points : initialPoints;
      },
      get isEnabled() {
        return bound.isEnabled;
      },
      limits: control,
    });
    const points = answer && (answer.points ?? (readCurve(bound.value).length ? undefined : initialPoints));
    if (points) bound.set(writeCurve(points));
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <Row
        title={title}
        description={description}
        value={count ? pluralText('points', count) : translate('Not set')}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void edit()}
      />
    </CommandOutline>
  );
});
