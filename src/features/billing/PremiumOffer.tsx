import { observer } from 'mobx-react-lite';
import { OfferSheet } from '../../controls/OfferSheet';
import { translate } from '../../core/texts/translate';
import { LinkButton } from './LinkButton';
import { tariffHelp } from './links';

/** Advertises the paid tariff. */
export default observer(function PremiumOffer({ close }: { close: () => void }) {
  return (
    <OfferSheet
      picture="assets/icons/premiumStar.svg"
      title={translate('Тариф «Премиум»')}
      text={translate('Позволяет хранить\r\n историю до 365 дней')}
      onClose={close}
    >
      <LinkButton label={translate('Подробнее о тарифах')} link={tariffHelp} hasArrow />
    </OfferSheet>
  );
});
