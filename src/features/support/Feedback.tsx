import { observer } from 'mobx-react-lite';
import { OfferSheet } from '../../controls/OfferSheet';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';

/** Asks the user to rate the app, or to write to support. */
export default observer(function Feedback({ close }: { close: () => void }) {
  const { platform } = useApp();
  const { store, support } = buildSettings;
  const mail = support?.mail;
  const leaveBy = (open: () => Promise<unknown>) => () => {
    close();
    void open();
  };
  return (
    <OfferSheet
      picture="assets/icons/premiumStar.svg"
      title={translate('feedback.title')}
      text={translate('feedback.text')}
      onClose={close}
    >
      {store && (
        <Button
          label={translate('feedback.rate')}
          onPress={leaveBy(() => platform.openOutside(store))}
          id="feedback.rate"
        />
      )}
      {mail && (
        <Button
          kind="plain"
          label={translate('feedback.write')}
          onPress={leaveBy(() => platform.composeMail({ to: mail }))}
          id="feedback.write"
        />
      )}
    </OfferSheet>
  );
});
