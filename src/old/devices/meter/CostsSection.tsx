import { observer } from 'mobx-react-lite';
import { intervalPresets } from '../../../core/model/old/choices';
import { translate } from '../../../core/texts/translate';
import { Spinner } from '../../../ui/basics/Spinner';
import { writeNumber } from '../../../ui/fields/number';
import { lazy } from '../../../ui/navigation/lazy';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { ErrorBox } from '../../../ui/states/ErrorBox';
import styles from './CostsSection.module.css';
import type { MeterCosts } from './meterCosts';

const PeriodPage = lazy(() => import('../../../controls/old/PeriodPage'));

/** The energy consumption of a period, and its cost. */
export const CostsSection = observer(function CostsSection({ costs }: { costs: MeterCosts }) {
  const { app, navigator } = useServices();
  const { scale, expenses } = costs;
  const { value, state, error } = expenses;
  const pickPeriod = async () => {
    const time = await navigator.push(PeriodPage, { scale, isUnlocked: true, hasDays: false });
    if (time && 'scale' in time) costs.setPeriod(time.scale);
  };
  const figure = (title: string, amount: number | undefined, unit: string) => (
    <div>
      <dt>{title}</dt>
      <dd>{state === 'loading' ? <Spinner /> : (amount === undefined ? '--' : writeNumber(amount, 2)) + unit}</dd>
    </div>
  );
  return (
    <Section title={translate('Expenses calculator')} look="card">
      <Row
        title={translate('Time interval')}
        value={translate(intervalPresets[scale]!.name)}
        onPress={() => void pickPeriod()}
        id="meter.period"
      />
      {state === 'failed' ? (
        <ErrorBox text={app.access.failureText(error)} onRetry={() => void expenses.load()} />
      ) : (
        <dl className={styles.figures}>
          {figure(translate('Потребление за период'), value?.used, translate(' кВт·ч'))}
          {figure(translate('Стоимость за период'), value?.cost, ' ₽')}
        </dl>
      )}
    </Section>
  );
});
