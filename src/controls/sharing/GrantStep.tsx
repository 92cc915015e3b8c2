import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { commandFailureText } from '../../core/objects/commandResults';
import { type ObjectUser, displayName } from '../../core/sharing/people';
import type { AccessLevel, ShareScope } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { WideStep } from '../../ui/decide/DecisionPage';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { accessLabel } from './accessLabel';
import styles from './sharing.module.css';

interface GrantStepProps {
  user: ObjectUser;
  level: AccessLevel;
  /** Observable; changed by the switches. */
  scope: ShareScope;
  /** Sends the change and ends the step. */
  send: () => Promise<void>;
}

/** Confirms who gets which access. For a controller or block, the user also chooses the parts. */
export const GrantStep = observer(function GrantStep({ user, level, scope, send }: GrantStepProps) {
  const action = translate(level ? 'AccessGrant' : 'AccessRevoke');
  const { isBusy, error, run } = useTaskRunner(commandFailureText, action);
  const { system, block, parent, devices, programs } = scope;
  const hasParts = system || block;
  const isLowered = level > 0 && level < user.permission;
  const isEmpty = hasParts && !parent && !devices && !(system && programs);
  const partSwitch = (name: 'parent' | 'devices' | 'programs', title: string) => {
    const bound: Bound<boolean> = {
      value: scope[name],
      isBusy: false,
      isEnabled: true,
      set: (isOn) => {
        if (!isBusy) runInAction(() => (scope[name] = isOn));
      },
    };
    return <SwitchRow title={translate(title)} bound={bound} id={`access.scope.${name}`} />;
  };
  return (
    <WideStep>
      <Section look="card">
        <Row title={displayName(user)} description={user.email} value={accessLabel(level)} />
      </Section>
      {hasParts && (
        <Section
          title={translate(system ? 'AccessSystemScope' : 'AccessBlockScope')}
          footer={isLowered && translate('AccessScopeRest')}
          look="card"
        >
          {partSwitch('parent', 'AccessScopeParent')}
          {partSwitch('devices', system ? 'AccessScopeDevices' : 'AccessScopeChannels')}
          {system && partSwitch('programs', 'AccessScopePrograms')}
        </Section>
      )}
      <div className={styles.submit}>
        {error && (
          <p className={styles.error} role="alert">
            {translate('AccessSaveError')} {error}
          </p>
        )}
        <Button
          kind={level ? 'main' : 'danger'}
          label={action}
          isBusy={isBusy}
          isDisabled={isEmpty}
          onPress={() => void run(send)}
          id="access.permission.submit"
        />
      </div>
    </WideStep>
  );
});
