import { observer } from 'mobx-react-lite';
import { OfferSheet } from '../../controls/OfferSheet';
import { translate } from '../../core/texts/translate';
import { LinkButton } from './LinkButton';
import { simCards } from './links';

/** SIM cards for controllers. */
export default observer(function SimOffer({ close }: { close: () => void }) {
  return (
    <OfferSheet icon="assets/icons/sim.svg" text={translate('offer.simCards')} onClose={close}>
      <LinkButton label={translate('Узнать подробнее')} link={simCards} />
    </OfferSheet>
  );
});
