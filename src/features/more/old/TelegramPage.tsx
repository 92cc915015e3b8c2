import { observer } from 'mobx-react-lite';
import { OfferButton } from '../../../controls/OfferButton';
import { FormatFailure } from '../../../core/api/errors';
import { readJsonPath } from '../../../core/json/read';
import { Loading } from '../../../core/loading';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { QrCode } from '../../../ui/basics/QrCode';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { useHolder } from '../../../ui/navigation/page';
import styles from '../more.module.css';

/** Links the account to the user's Telegram, on this device or another. */
export default observer(function TelegramPage() {
  const { oldCabinet, platform } = useApp();
  const link = useHolder(
    () =>
      new Loading(async () => {
        const options = { method: 'GET', version: 1, quiet: true, secret: true } as const;
        const chatLink = readJsonPath(['link'], await oldCabinet.legacyRequest('v1/telegram/link', options), 'text');
        if (!chatLink) throw new FormatFailure('No link to Telegram');
        return chatLink;
      }),
  );
  return (
    <LoadedPage title={translate('Telegramm_more')} source={link}>
      {(address) => (
        <div className={styles.telegram}>
          <div className={styles.code}>
            <QrCode text={address} label={translate('telegram.code')} id="telegram.code" />
          </div>
          <p>{translate('Отсканируйте QR код или нажмите ссылку ниже:')}</p>
          <OfferButton
            label={translate('Подключить Telegram')}
            icon="assets/icons/send.svg"
            onPress={() => void platform.openOutside(address)}
            id="telegram.open"
          />
          <p>{translate('Внимание! Время жизни QR кода\r\nи ссылки 15 минут')}</p>
        </div>
      )}
    </LoadedPage>
  );
});
