import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { fixedNumbers, ownCurve } from '../../../controls/curve/curve';
import styles from '../../../controls/curve/curve.module.css';
import { useConfirmLeaving } from '../../../controls/useConfirmLeaving';
import { hasFeature } from '../../../core/model/old/controller';
import { translate } from '../../../core/texts/translate';
import { pickFromWheel } from '../../../ui/dates/pickFromWheel';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useBack, useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import type { CurveChoice } from './chooseCurve';
import { CurvesChart } from './CurvesChart';

interface CurvePickerProps extends CurveChoice {
  title: string;
  close: (curve?: number) => void;
}

/** Chooses a heating curve. The choice counts when the user leaves the page. */
export const CurvePicker = observer(function CurvePicker({ title, curve, colour, programme, close }: CurvePickerProps) {
  const navigator = useNavigator();
  const [chosenCurve, setChosenCurve] = useState(curve);
  const leave = () => close(chosenCurve === curve ? undefined : chosenCurve);
  useBack(leave);
  useConfirmLeaving(async () => {
    leave();
    return true;
  });

  const hasOwnCurve = programme && hasFeature(programme, 'extendedCircuits');
  const options = [...fixedNumbers, ...(hasOwnCurve ? [ownCurve] : [])].map((name) => ({
    value: Number(name),
    label: nameOf(name),
  }));
  const pick = async () => {
    const pickedCurve = await pickFromWheel(navigator, { title: translate('Curve'), options, value: chosenCurve });
    if (pickedCurve) setChosenCurve(pickedCurve);
  };
  const colourOf = (name: string) => (name === String(chosenCurve) ? colour : undefined);
  return (
    <PageFrame
      bar={
        <div className={styles.head}>
          <TitleBar title={title} />
          <CurvesChart label={title} programme={programme} colourOf={colourOf} />
        </div>
      }
    >
      <Section title={translate('Curve selection')} look="card">
        <Row
          title={translate('Curve')}
          value={chosenCurve === undefined ? '' : nameOf(String(chosenCurve))}
          onPress={() => void pick()}
          id="curve.number"
        />
      </Section>
    </PageFrame>
  );
});

const nameOf = (curve: string) => (curve === ownCurve ? translate('Own curve') : curve);
