import { observer } from 'mobx-react-lite';
import { OfferButton } from '../../controls/OfferButton';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Logo } from '../../ui/theme/Logo';
import styles from './brand.module.css';

/** Welcomes the user to their brand, and offers the restart after which the phone shows its icon. */
export default observer(function BrandWelcome({ close }: { close: () => void }) {
  const { platform, theme } = useApp();
  const { brand } = theme;
  const { branding } = platform;
  const restart = async () => {
    close();
    const log = (failure: unknown) => logLine(`branding: ${failure}`);
    try {
      // A phone that can't name its brand counts as showing the right one, and restarts all the same.
      const shownBrand = await branding.currentBrand().catch((failure) => (log(failure), brand.key));
      if (shownBrand !== brand.key) await branding.show(brand.key);
      await branding.restart();
    } catch (failure) {
      log(failure);
    }
  };
  return (
    <article className={styles.welcome}>
      <Logo brand={brand} width={64} height={72} />
      <h2 className={styles.title}>{translate('Добро пожаловать!')}</h2>
      <p>{translate('Спасибо, что выбрали {}!', brand.name)}</p>
      <p>{translate('Чтобы приложение сменило значок, его нужно перезапустить.')}</p>
      <OfferButton label={translate('Перезапустить')} onPress={() => void restart()} id="brand.restart" />
      <Button kind="text" label={translate('Позже')} onPress={close} id="brand.later" />
    </article>
  );
});
