import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { isLinkUp, type Link } from '../../core/catalog/binding/facts';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { CheckBox } from '../../ui/basics/CheckBox';
import { TextField } from '../../ui/fields/TextField';
import { EditorDialog } from '../../ui/frames/EditorDialog';
import type { AppNavigator } from '../../ui/navigation/navigator';
import styles from './linkPriority.module.css';

interface LinkChange {
  /** Modes as in the setting: "0" is no link, "1" only GSM, "2" only Wi-Fi. */
  from: string;
  to: string;
  nameOf: (mode: string) => string;
  /** The account's PIN code; empty if it has none. */
  pin: string;
}

/** Prefix of the modes' texts, which the app has even if the catalog lacks them. */
const modeText = 'app.linkPriorityMode';

const onlyChannels: Readonly<Record<string, Link>> = { 1: 'gsm', 2: 'wifi' };
const names: Readonly<Record<Link, string>> = { gsm: 'GSM', wifi: 'Wi-Fi' };

/** The warnings if a change of the link can cut off a controller. */
function linkRisk(system: CloudObject, to: string): { warning: string; down?: string } | undefined {
  if (to === '0') return { warning: catalogText('app.linkPriorityLost') };
  const only = onlyChannels[to];
  if (!only) return undefined;
  const state = system.valueAt(`network.${only}.state`);
  const isUp = typeof state !== 'number' || isLinkUp(only, state);
  const channel = names[only];
  if (isUp) return { warning: catalogText('app.linkPriorityRisk', { channel }) };
  return {
    warning: catalogText('app.linkPriorityLost'),
    down: `${catalogText('app.linkPriorityDown', { channel })}: ${catalogText(`controllers.object.${only}State${state}`)}`,
  };
}

const LinkDialog = observer(function LinkDialog(
  props: LinkChange & { system: CloudObject; close: (isAgreed?: boolean) => void },
) {
  const { from, to, nameOf, pin, system, close } = props;
  const [typed, setTyped] = useState('');
  const [isRead, setRead] = useState(false);
  const risk = linkRisk(system, to);
  return (
    <EditorDialog title={catalogText('app.linkPriorityTitle')} onCancel={() => close(false)}>
      <div className={styles.content}>
        {pin && (
          <TextField
            kind="password"
            placeholder={catalogText('app.pinUnlock')}
            value={typed}
            onChange={setTyped}
            autoComplete="off"
          />
        )}
        <p className={styles.change}>{`${nameOf(from)} → ${nameOf(to)}`}</p>
        <p>{catalogText(modeText + to)}</p>
        {risk && (
          <>
            <p className={styles.warning}>{risk.warning}</p>
            {risk.down && <p className={styles.warning}>{risk.down}</p>}
            <CheckBox isChecked={isRead} onChange={setRead}>
              {catalogText(to === '0' ? 'app.linkPriorityAcknowledgeOff' : 'app.linkPriorityAcknowledge')}
            </CheckBox>
          </>
        )}
        <Button
          kind={risk ? 'danger' : 'main'}
          label={catalogText('app.linkPriorityApply')}
          isDisabled={(!!risk && !isRead) || (pin !== '' && typed !== pin)}
          onPress={() => close(true)}
          id="link.apply"
        />
      </div>
    </EditorDialog>
  );
});

/** Asks before a controller changes its link to the cloud. */
export async function confirmLinkPriority(
  navigator: AppNavigator,
  system: CloudObject,
  change: LinkChange,
): Promise<boolean> {
  return (await navigator.dialog(LinkDialog, { ...change, system })) === true;
}
