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

/** The mode in which a controller doesn't connect to the cloud. */
const noLink = '0';
/** The modes in which a controller uses only one link. */
const linksByMode: Readonly<Record<string, Link>> = { 1: 'gsm', 2: 'wifi' };

interface LinkChange {
  /** The old and the new mode, as in the setting. */
  from: string;
  to: string;
  nameOf: (mode: string) => string;
  /** The account's PIN code; empty if it has none. */
  pin: string;
}

/** Prefix of the modes' texts, which the app has even if the catalog lacks them. */
const modeText = 'app.linkPriorityMode';

const linkNames: Readonly<Record<Link, string>> = { gsm: 'GSM', wifi: 'Wi-Fi' };

/** The warnings if a change of the link can cut off a controller. */
function linkRisk(system: CloudObject, to: string): { warning: string; downText?: string } | undefined {
  if (to === noLink) return { warning: catalogText('app.linkPriorityLost') };
  const onlyLink = linksByMode[to];
  if (!onlyLink) return undefined;
  const state = system.valueAt(`network.${onlyLink}.state`);
  const isUp = typeof state !== 'number' || isLinkUp(onlyLink, state);
  const channel = linkNames[onlyLink];
  if (isUp) return { warning: catalogText('app.linkPriorityRisk', { channel }) };
  return {
    warning: catalogText('app.linkPriorityLost'),
    downText: `${catalogText('app.linkPriorityDown', { channel })}: ${catalogText(`controllers.object.${onlyLink}State${state}`)}`,
  };
}

const LinkDialog = observer(function LinkDialog(
  props: LinkChange & { system: CloudObject; close: (isAgreed?: boolean) => void },
) {
  const { from, to, nameOf, pin, system, close } = props;
  const [typedPin, setTypedPin] = useState('');
  const [isAcknowledged, setAcknowledged] = useState(false);
  const risk = linkRisk(system, to);
  const acknowledgement = to === noLink ? 'app.linkPriorityAcknowledgeOff' : 'app.linkPriorityAcknowledge';
  return (
    <EditorDialog title={catalogText('app.linkPriorityTitle')} onCancel={() => close(false)}>
      <div className={styles.content}>
        {pin && (
          <TextField
            kind="password"
            placeholder={catalogText('app.pinUnlock')}
            value={typedPin}
            onChange={setTypedPin}
            autoComplete="off"
          />
        )}
        <p className={styles.change}>{`${nameOf(from)} → ${nameOf(to)}`}</p>
        <p>{catalogText(modeText + to)}</p>
        {risk && (
          <>
            <p className={styles.warning}>{risk.warning}</p>
            {risk.downText && <p className={styles.warning}>{risk.downText}</p>}
            <CheckBox isChecked={isAcknowledged} onChange={setAcknowledged}>
              {catalogText(acknowledgement)}
            </CheckBox>
          </>
        )}
        <Button
          kind={risk ? 'danger' : 'main'}
          label={catalogText('app.linkPriorityApply')}
          isDisabled={(!!risk && !isAcknowledged) || (pin !== '' && typedPin !== pin)}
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
