import { observer } from 'mobx-react-lite';
import { pluralText, translate } from '../../core/texts/translate';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import type { RowContent } from '../../ui/rows/RowFrame';
import { ownCurve, readCurve } from '../curve/curve';
import { editCurve } from '../curve/editCurve';
import { type OwnCurveSetting, ownCurvePoints } from './ownCurvePoints';

interface OwnCurveRowProps extends OwnCurveSetting, Pick<RowContent, 'description'> {
  title: string;
}

/** Shows how many points the own curve has, and opens their editor. */
export const OwnCurveRow = observer(function OwnCurveRow({ title, description, bound, control }: OwnCurveRowProps) {
  const navigator = useNavigator();
  const count = readCurve(bound.value).length;
  const edit = async () => {
    const points = ownCurvePoints({ control, bound });
    const answer = await editCurve(navigator, {
      title,
      curve: ownCurve,
      get points() {
        return points.current;
      },
      get isEnabled() {
        return bound.isEnabled;
      },
      limits: control,
    });
    const newPoints = answer && points.pointsToSave(answer.points);
    if (newPoints) bound.set(newPoints);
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
