import { observer } from 'mobx-react-lite';
import type { Billing, TariffRate } from '../../../core/api/billing';
import { Loading } from '../../../core/loading';
import { pluralText, translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { Icon } from '../../../ui/icons/Icon';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import styles from '../billing.module.css';
import { LinkButton } from '../LinkButton';
import { tariffHelp } from '../links';
import PremiumFunctions from './PremiumFunctions';

/** Lists the tariffs, including the account's own. */
export default observer(function TariffPage({ billing }: { billing: Billing }) {
  const navigator = useNavigator();
  const loading = useHolder(() => new Loading(() => billing.load().then(() => billing)));
  return (
    <LoadedPage title={translate('Tariff')} source={loading}>
      {({ rates, currentRate, activeUntil }) => (
        <div className={styles.page}>
          {rates.map((rate) => (
            <TariffCard key={rate.id} rate={rate} isCurrent={rate === currentRate} activeUntil={activeUntil} />
          ))}
          <div className={styles.functions}>
            <Button
              kind="text"
              label={translate('Premium functions')}
              onPress={() => void navigator.sheet(PremiumFunctions, {})}
              id="tariff.functions"
            />
          </div>
          <LinkButton label={translate('Подробнее')} link={tariffHelp} hasArrow />
        </div>
      )}
    </LoadedPage>
  );
});

interface TariffCardProps {
  rate: TariffRate;
  isCurrent: boolean;
  activeUntil: string;
}

const TariffCard = observer(function TariffCard({ rate, isCurrent, activeUntil }: TariffCardProps) {
  const { id, name, price, history } = rate;
  const isPaid = price !== 0;
  return (
    <section className={styles.card} data-testid={`tariff.${id}`}>
      <header className={styles.head}>
        <h2 data-paid={isPaid || undefined}>{name}</h2>
        {isPaid && <Icon name="assets/icons/premiumStar.svg" size={20} label={translate('tariff.premium')} />}
        <span className={styles.state} data-current={isCurrent || undefined}>
          {isCurrent && <Icon name="check" size={14} />}
          {translate(isCurrent ? 'Текущий' : 'Доступен')}
        </span>
      </header>
      <dl className={styles.facts}>
        {history !== undefined && (
          <div>
            <dt>{translate('Хранение истории')}</dt>
            <dd>{pluralText('tariff.days', history)}</dd>
          </div>
        )}
        {isPaid && isCurrent && (
          <div>
            <dt>{translate('Оплачен до')}</dt>
            <dd>{activeUntil}</dd>
          </div>
        )}
      </dl>
    </section>
  );
});
