import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { CopyButton } from '../../../controls/RowGroups';
import type { ItemHandler } from '../../../controls/settingsForm/form';
import { appVersion } from '../../../core/appVersion';
import { moveOfferMessage } from '../../../core/auth/movedAccount';
import { bind } from '../../../core/bound';
import { TaskRunner } from '../../../core/taskRunner';
import { translate } from '../../../core/texts/translate';
import { buildSettings } from '../../../platform/buildSettings';
import { Button } from '../../../ui/basics/Button';
import type { Option } from '../../../ui/choices/ChoiceList';
import { LargeTitle } from '../../../ui/frames/LargeTitle';
import { Icon } from '../../../ui/icons/Icon';
import { lazy } from '../../../ui/navigation/lazy';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { type BoundRow, PickerRow } from '../../../ui/rows/PickerRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { useServices } from '../../../ui/services';
import { contactAction } from '../contacts';
import { HiddenMenu } from '../hiddenMenu';
import { itemHandlers } from '../itemHandlers';
import styles from '../more.module.css';
import { oldItems } from './oldItems';

const OptionPage = lazy(() => import('./OptionPage'));
const ProfilePage = lazy(() => import('./ProfilePage'));
const TelegramPage = lazy(() => import('./TelegramPage'));
const TariffPage = lazy(() => import('../../billing/old/TariffPage'));

const { support, sales, help, products, privacy } = buildSettings;

const picture = (name: string) => `assets/icons/${name}.svg`;
const icon = (name: string, isBlue = false) => (
  <span className={isBlue ? styles.blue : undefined}>
    <Icon name={picture(name)} size={30} />
  </span>
);

/** The "More" tab of the old cabinet. In the new one the catalog lists the items, here the code does. */
export default observer(function OldMorePage() {
  const services = useServices();
  const { app, navigator } = services;
  const { billing } = services.hub;
  const { session, settings } = app;
  const { partnerBrand } = settings.current;
  const [hiddenMenu] = useState(() => new HiddenMenu(12));
  useEffect(() => void app.update.check(), [app]);
  const handlers = { ...itemHandlers(services, hiddenMenu), ...oldItems(services) };

  const item = (name: string) => ({ name, handler: handlers[name] });
  const supportPhone = <ContactRow title={support?.phoneText} svg="phone" action="call" target={support?.phone} />;

  return (
    <PageFrame>
      <LargeTitle title={translate('More')} />
      <div className={styles.page}>
        <Section look="card" title={translate('Account')}>
          <AccountRow />
          <MoveRow />
        </Section>
        <Section look="card">
          {!session.isDemo && <ItemRow {...item('gsm-promo')} title={translate('Выгодные GSM-тарифы')} svg="sim" />}
          <ItemRow {...item('old-notifications')} title={translate('Notifications_more')} svg="push" />
          {!session.isDemo && (
            <Row
              title={translate('Telegramm_more')}
              leading={icon('telegramm')}
              onPress={() => void navigator.push(TelegramPage, {})}
              id="more.telegram"
            />
          )}
          <Row
            title={translate('Tariff')}
            value={billing.currentRate?.name}
            leading={icon('tariff')}
            onPress={() => void navigator.push(TariffPage, { billing })}
            id="more.tariff"
          />
          <ItemRow {...item('security')} title={translate('Security')} svg="secur" />
          <ItemRow {...item('old-trusted-users')} title={translate('Trusted users')} svg="users" />
        </Section>
        <Section look="card" title={translate('Appearance')}>
          <AppearanceRows />
          <Row
            title={translate('Application version')}
            value={appVersion}
            leading={icon('version')}
            hidesChevron
            onPress={() => hiddenMenu.tap()}
            id="more.app-version"
          />
          <ItemRow {...item('old-update')} title={translate('Update-app')} svg="update_app" hidesChevron />
          {!session.isDemo && (
            <ItemRow {...item('api-integration')} title={translate('API integration')} svg="apiIntegration" />
          )}
        </Section>
        <Section look="card" title={translate('Technical support')}>
          {hiddenMenu.isOpen && <ItemRow {...item('vovidud')} title={translate('Vovidud')} />}
          <ItemRow {...item('support-telegram')} title={translate('Telegram-чат')} svg="Telegram_2019_Logo_2" />
          <ItemRow {...item('support-whatsapp')} title={translate('WhatsApp-support')} svg="chat" />
          {supportPhone}
          <ContactRow title={support?.mail} svg="mail" action="mail" target={support?.mail} />
          {hiddenMenu.isOpen && <ItemRow {...item('old-wifi')} title={translate('wifi setup')} svg="wifi_setup" />}
          <ItemRow {...item('user-manual')} title={translate('Device manual')} svg="instr" />
          <ContactRow title={translate('FAQ')} svg="faq" action="url" target={help} />
          {partnerBrand && supportPhone}
        </Section>
        <Section look="card" title={translate('Sales')}>
          <ContactRow title={sales?.phoneText} svg="phone" action="call" target={sales?.phone} />
          <ContactRow
            title={translate('Telegram-чат')}
            svg="Telegram_2019_Logo_2"
            action="url"
            target={sales?.telegram}
          />
          <ContactRow title={translate('Catalog')} svg="site" action="url" target={products} />
          <ContactRow title={sales?.mail} svg="mail" action="mail" target={sales?.mail} />
        </Section>
        <Section look="card">
          <ItemRow {...item('feedback')} title={translate('Leave feedback')} svg="mail" />
          <ItemRow {...item('send-log')} title={translate('Sending log file')} svg="send" isBlue />
        </Section>
        <Section look="card">
          <ContactRow title={translate('Privacy policy')} svg="secur" isBlue action="url" target={privacy} />
        </Section>
        {hiddenMenu.isOpen && (
          <Section look="card" title={translate('Debug Info')}>
            <ItemRow {...item('old-pushes')} title={translate('История Push')} svg="push" />
            <ItemRow {...item('display-size')} title={translate('Display')} />
            <ItemRow {...item('log')} title={translate('Log')} />
            <SwitchRow
              title={translate('Debug enable')}
              bound={bind(
                () => settings.current.debugEnabled,
                (debugEnabled) => void settings.change({ debugEnabled }),
              )}
              id="more.debug"
            />
          </Section>
        )}
      </div>
    </PageFrame>
  );
});

interface ItemRowProps {
  name: string;
  title: string;
  /** The name of an SVG file. */
  svg?: string;
  isBlue?: boolean;
  handler?: ItemHandler;
  hidesChevron?: boolean;
}

/** A row for a menu item. Hidden if its handler has neither an action nor a value. */
const ItemRow = observer(function ItemRow({ name, title, svg, isBlue, handler, hidesChevron }: ItemRowProps) {
  const { value, onPress, trailing } = handler ?? {};
  if (!onPress && !value) return null;
  return (
    <Row
      title={title}
      value={value?.()}
      leading={svg && icon(svg, isBlue)}
      trailing={trailing?.()}
      hidesChevron={hidesChevron}
      onPress={onPress && (() => onPress())}
      id={`more.${name}`}
    />
  );
});

interface ContactRowProps {
  title: ReactNode;
  /** The name of an SVG file. */
  svg: string;
  isBlue?: boolean;
  action: string;
  target: string | undefined;
}

/** A phone number, an e-mail address or a web page. E-mail addresses can also be copied. */
const ContactRow = observer(function ContactRow({ title, svg, isBlue, action, target }: ContactRowProps) {
  const { app } = useServices();
  const openContact = contactAction(app, action, target);
  if (!openContact || !target) return null;
  return (
    <Row
      title={title}
      leading={icon(svg, isBlue)}
      trailing={action === 'mail' && <CopyButton text={target} done={translate('E-mail сopied')} />}
      onPress={() => void openContact()}
    />
  );
});

/** The signed-in account, or the one that an administrator visits. Opens its profile. */
const AccountRow = observer(function AccountRow() {
  const { app, navigator } = useServices();
  const { session, admin } = app;
  const [scanner] = useState(() => new TaskRunner());
  const scan = async () => {
    const { scanSignIn } = await import('../../qrSignIn/scanSignIn');
    await scanSignIn({ app, navigator });
  };
  const openProfile = () => void (session.isDemo ? session.signOut('user') : navigator.push(ProfilePage, {}));
  return (
    <Row
      title={session.isDemo ? translate('Sign in') : (admin.visitedUser ?? session.account?.email)}
      leading={<Icon name={picture('Avatar')} size={54} />}
      hidesChevron
      trailing={
        !session.isDemo && (
          <span className={styles.qr}>
            <Button
              kind="round"
              icon={picture('qr')}
              label={translate('Sign in on another device')}
              isBusy={scanner.isRunning}
              onPress={() => void scanner.run(scan)}
              id="more.qr"
            />
          </span>
        )
      }
      onPress={openProfile}
      id="more.account"
    />
  );
});

/** Offers the new cabinet to accounts that may use it already. */
const MoveRow = observer(function MoveRow() {
  const { session, settings, messages, login } = useServices().app;
  const { moveUrl } = settings.current;
  if (moveUrl === undefined || session.isDemo) return null;
  const offer = () => messages.show(moveOfferMessage(), { action: () => void login.moveTo(moveUrl) });
  return <Row title={translate('Account migrated go')} leading={icon('new_service')} onPress={offer} id="more.move" />;
});

const AppearanceRows = observer(function AppearanceRows() {
  const { settings } = useServices().app;
  const { current } = settings;
  return (
    <>
      <ChoiceRow
        title={translate('Language')}
        leading={icon('language')}
        options={[
          { value: 'system', label: translate('System language') },
          { value: 'en', label: 'English' },
          { value: 'ru', label: 'Русский' },
        ]}
        bound={bind<string>(
          () => current.language ?? 'system',
          (value) => void settings.change({ language: (['en', 'ru'] as const).find((known) => known === value) }),
        )}
        id="more.language"
      />
      <ChoiceRow
        title={translate('Theme')}
        leading={icon('theme')}
        options={[
          { value: 'system', label: translate('System theme') },
          { value: 'light', label: translate('Light theme') },
          { value: 'dark', label: translate('Dark theme') },
        ]}
        bound={bind<string>(
          () => current.theme ?? 'system',
          (value) => void settings.change({ theme: (['light', 'dark'] as const).find((known) => known === value) }),
        )}
        id="more.theme"
      />
    </>
  );
});

const ChoiceRow = observer(function ChoiceRow({ options, ...row }: BoundRow<string> & { options: Option<string>[] }) {
  const { navigator } = useServices();
  const { title, bound } = row;
  const { value } = bound;
  return (
    <PickerRow
      {...row}
      value={options.find((option) => option.value === value)?.label}
      pick={() => navigator.push(OptionPage, { title, options, value })}
    />
  );
});
