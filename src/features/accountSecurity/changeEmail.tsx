import { observer } from 'mobx-react-lite';
import { useEffect, useReducer, useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import type { App } from '../../core/app';
import { adoptEmail } from '../../core/auth/adoptEmail';
import { codeIn, isEmail } from '../../core/auth/credentials';
import { EmailChange, secondsToResend } from '../../core/auth/emailChange';
import type { Hub } from '../../core/hub';
import { normaliseLogin } from '../../core/settings/appSettings';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { decide } from '../../ui/decide/decide';
import type { Step } from '../../ui/decide/decision';
import { TextField } from '../../ui/fields/TextField';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useFailureNotice } from '../../ui/useFailureNotice';
import styles from './accountSecurity.module.css';
import { DoneStep } from './DoneStep';
import { Form } from './Form';

/** How the step that asks for the code has ended. "closed": the cloud no longer knows of the change. */
type Outcome = { kind: 'otherAddress' | 'closed' } | { kind: 'confirmed'; error?: string };

/** Changes the account's e-mail in two steps: address and code. A pending change resumes at its code. */
export async function changeEmail(navigator: AppNavigator, app: App, hub: Hub): Promise<void> {
  // The settings may still be loading.
  const currentEmail = hub.userSettings.email || app.session.account?.email;
  if (!currentEmail) return;
  const emailChange = new EmailChange(app.newCabinet, app.platform.secureStore, app.access.address, currentEmail);
  await emailChange.load();
  const pendingEmail = emailChange.pending?.email;

  await decide(navigator, async (ask) => {
    const askAddress = (attempt: number, canGoBack: boolean) =>
      ask<string>({
        id: `address ${attempt}`,
        title: catalogText('app.emailNew'),
        subtitle: catalogText('app.emailDescription'),
        canGoBack,
        content: (step) => <AddressForm emailChange={emailChange} step={step} canGoBack={canGoBack} />,
      });
    const askCode = (attempt: number, email: string) =>
      ask<Outcome>({
        id: `code ${attempt} ${email}`,
        title: catalogText('app.emailCode'),
        canGoBack: false,
        content: (step) => (
          <CodeForm emailChange={emailChange} email={email} step={step} adoptAddress={() => adoptNewEmail(app, hub)} />
        ),
      });

    let outcome = await askCode(0, pendingEmail ?? (await askAddress(0, false)));
    for (let attempt = 1; outcome.kind !== 'confirmed'; attempt++) {
      const email = await askAddress(attempt, outcome.kind === 'otherAddress');
      outcome = await askCode(attempt, email);
    }
    const { error } = outcome;
    await ask<void>({
      title: catalogText('app.emailTitle'),
      canGoBack: false,
      content: (step) => (
        <DoneStep id="account.email.done" text={catalogText('app.emailChanged')} error={error} onClose={step.answer} />
      ),
    });
  });
}

/** Adopts the address that the cloud reports, not the one that was typed, and returns it. */
async function adoptNewEmail(app: App, { userSettings }: Hub): Promise<string> {
  await userSettings.load();
  if (userSettings.error) throw userSettings.error;
  if (userSettings.email) await adoptEmail(app, userSettings.email);
  return userSettings.email;
}

const AddressForm = observer(function AddressForm(props: {
  emailChange: EmailChange;
  step: Step<string>;
  canGoBack: boolean;
}) {
  const { emailChange, step, canGoBack } = props;
  const { isBusy, error, currentEmail } = emailChange;
  const [email, setEmail] = useState('');
  useLateRefusal(emailChange);
  const send = async () => {
    if ((await emailChange.send(email)) && emailChange.pending) step.answer(emailChange.pending.email);
  };
  return (
    <Form
      submit={{ label: catalogText('app.emailSend'), id: 'account.email.send' }}
      isBusy={isBusy}
      error={error}
      onSubmit={isEmail(email) ? send : undefined}
      below={
        <Button
          kind="plain"
          label={catalogText('global.cancel')}
          isDisabled={isBusy}
          onPress={canGoBack ? step.back : step.cancel}
          id="account.email.cancel"
        />
      }
    >
      <p className={styles.address}>{translate('email.current', currentEmail)}</p>
      <TextField
        kind="email"
        placeholder="name@example.com"
        value={email}
        onChange={setEmail}
        autoComplete="email"
        isDisabled={isBusy}
        id="account.email.new"
      />
    </Form>
  );
});

const CodeForm = observer(function CodeForm(props: {
  emailChange: EmailChange;
  email: string;
  step: Step<Outcome>;
  adoptAddress: () => Promise<string>;
}) {
  const { emailChange, email, step, adoptAddress } = props;
  const [typedCode, setTypedCode] = useState('');
  const [isFinishing, setFinishing] = useState(false);
  const isBusy = emailChange.isBusy || isFinishing;
  useLateRefusal(emailChange);
  const seconds = useCountdown(() => (emailChange.pending ? secondsToResend(emailChange.pending) : 0));

  const confirm = async () => finish(await emailChange.confirm(typedCode));
  const resend = async () => {
    await emailChange.resend();
    await finish(false);
  };
  /** Answers once the cloud has accepted the code, or no longer knows of the change. */
  const finish = async (isAccepted: boolean) => {
    if (!isAccepted && emailChange.pending) return;
    setFinishing(true);
    let error: string | undefined;
    const address = await adoptAddress().catch((failure) => void (error = failureText(failure)));
    // The cloud also forgets a change that it has made, perhaps by an earlier request whose answer got lost.
    const isChanged = isAccepted || normaliseLogin(address ?? '') === normaliseLogin(email);
    step.answer(isChanged ? { kind: 'confirmed', error } : { kind: 'closed' });
  };
  const enterOtherAddress = () => {
    emailChange.forgetError();
    step.answer({ kind: 'otherAddress' });
  };

  return (
    <Form
      submit={{ label: catalogText('app.emailConfirm'), id: 'account.email.confirm' }}
      isBusy={isBusy}
      error={emailChange.error}
      onSubmit={codeIn(typedCode) ? confirm : undefined}
      below={
        <>
          <Button
            kind="plain"
            label={seconds > 0 ? catalogText('app.emailResendIn', { seconds }) : catalogText('app.emailResend')}
            isDisabled={isBusy || seconds > 0}
            onPress={() => void resend()}
            id="account.email.resend"
          />
          <Button
            kind="plain"
            label={catalogText('app.emailOther')}
            isDisabled={isBusy}
            onPress={enterOtherAddress}
            id="account.email.other"
          />
        </>
      }
    >
      <p className={styles.address}>{catalogText('app.emailPending', { email })}</p>
      <TextField
        placeholder={catalogText('app.emailCode')}
        value={typedCode}
        onChange={setTypedCode}
        autoComplete="one-time-code"
        isDisabled={isBusy}
        id="account.email.code"
      />
    </Form>
  );
});

const useLateRefusal = (change: EmailChange) =>
  useFailureNotice(
    () => change.isBusy,
    () => change.error && `${catalogText('app.emailTitle')}: ${change.error}`,
  );

/** The seconds that `read` returns, updated every second. */
function useCountdown(read: () => number): number {
  const [, tick] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, []);
  return read();
}
