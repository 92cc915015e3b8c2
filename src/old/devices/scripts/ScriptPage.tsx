import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { objectIcon } from '../../../core/model/old/kinds';
import { type Rule, ruleKindOf, type Scripts } from '../../../core/objects/old/scripts';
import { translate } from '../../../core/texts/translate';
import { CommittedField } from '../../../ui/fields/CommittedField';
import { lazy } from '../../../ui/navigation/lazy';
import { useDoubleTapGuard, useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SettingsPage } from '../parts/SettingsPage';
import { RemoveRow } from './RemoveRow';

const RulePage = lazy(() => import('./RulePage'));

interface ScriptPageProps {
  scripts: Scripts;
  id: string;
  close: () => void;
}

/** A script: its name, and the devices that it switches. */
export default observer(function ScriptPage({ scripts, id, close }: ScriptPageProps) {
  const navigator = useNavigator();
  const script = scripts.find(id);
  const isGone = !script;
  useEffect(() => {
    if (isGone) close();
  }, [isGone, close]);
  // A new rule appears where the user has tapped to add it.
  useDoubleTapGuard(script?.rules.length);
  if (!script) return <SettingsPage title="">{null}</SettingsPage>;

  const open = (rule: string) => void navigator.push(RulePage, { scripts, script: id, id: rule });
  const actions = new Map([
    ['enable', translate('Turn on')],
    ['disable', translate('Turn off')],
  ]);
  const row = (rule: Rule) => {
    const { action = '' } = rule;
    const device = scripts.deviceOf(rule);
    const isCommand = ruleKindOf(device) === 'modbus';
    return (
      <Row
        key={rule.id}
        leading={device && objectIcon(device)}
        title={scripts.isDeviceAwaited(rule) ? '…' : (device?.name ?? translate('Not Selected'))}
        value={isCommand ? action : (actions.get(action) ?? action)}
        onPress={() => open(rule.id)}
        id={`rule.${rule.id}`}
      />
    );
  };
  return (
    <SettingsPage title={script.title ?? ''}>
      <Section title={translate('script.name')} look="card">
        <CommittedField
          look="row"
          placeholder={translate('script.name')}
          text={script.title ?? ''}
          onCommit={(title) => scripts.rename(id, title)}
          enterKeyHint="done"
          autoComplete="off"
          id="script.name"
        />
      </Section>
      <Section title={translate('Devices')} look="card">
        {script.rules.map(row)}
        <Row
          title={translate('Add rule')}
          isAction
          hidesChevron
          onPress={() => void scripts.addRule(id)}
          id="script.addRule"
        />
      </Section>
      <RemoveRow question={translate('Remove script?')} onRemove={() => void scripts.remove(id)} id="script.remove" />
    </SettingsPage>
  );
});
