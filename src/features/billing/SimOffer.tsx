import { observer } from 'mobx-react-lite';
import { OfferSheet } from '../../controls/OfferSheet';
import { translate } from '../../core/texts/translate';
import { LinkButton } from './LinkButton';
import { simCards } from './links';
import { SimBanner } from './SimBanner';

/** Advertises SIM cards. */
export default observer(function SimOffer({ close }: { close: () => void }) {
  return (
    <OfferSheet picture={<SimBanner />} text={translate('offer.simCards')} onClose={close}>
      <LinkButton label={translate('Узнать подробнее')} link={simCards} />
    </OfferSheet>
  );
});
