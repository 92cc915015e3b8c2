import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { showFailure } from '../../../controls/showFailure';
import { ruleKindOf, type Scripts } from '../../../core/objects/old/scripts';
import { translate } from '../../../core/texts/translate';
import { ChoiceList } from '../../../ui/choices/ChoiceList';
import { CommittedField } from '../../../ui/fields/CommittedField';
import { limitText } from '../../../ui/fields/inputFilters';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { SettingsPage } from '../parts/SettingsPage';
import { formatHexCommand, plainHexCommand } from './hexCommand';
import { pickRuleDevice } from './pickRuleDevice';
import { RemoveRow } from './RemoveRow';

const hexFilter = limitText({ allowed: 'a-fA-F0-9\\s' });

interface RulePageProps {
  scripts: Scripts;
  script: string;
  id: string;
  close: () => void;
}

/** A rule of a script: a device, and the command that it gets. */
export default observer(function RulePage({ scripts, script, id, close }: RulePageProps) {
  const { app, navigator } = useServices();
  const rule = scripts.findRule(script, id);
  const isGone = !rule;
  useEffect(() => {
    if (isGone) close();
  }, [isGone, close]);
  if (!rule) return <SettingsPage title="">{null}</SettingsPage>;

  const device = scripts.deviceOf(rule);
  const kind = ruleKindOf(device);
  const pickDevice = async () => {
    const pickedDevice = await pickRuleDevice(navigator, scripts.holder);
    if (pickedDevice) scripts.setDevice(script, id, pickedDevice);
  };
  const runRule = async () => {
    try {
      await scripts.run({ script, rule: id });
      app.notices.show({ title: translate('Command sended'), tone: 'success' });
    } catch (failure) {
      showFailure(app.notices, failure);
    }
  };
  return (
    <SettingsPage title={device?.name ?? ''}>
      <Section look="card">
        <Row
          title={translate('Device')}
          value={scripts.isDeviceAwaited(rule) ? '…' : (device?.name ?? translate('Select'))}
          onPress={() => void pickDevice()}
          id="rule.device"
        />
      </Section>
      {kind === 'modbus' && (
        <Section title={translate('Device command')} look="card">
          <CommittedField
            look="row"
            placeholder={translate('Device command')}
            text={formatHexCommand(rule.action ?? '')}
            filter={hexFilter}
            onCommit={(text) => scripts.setAction(script, id, plainHexCommand(text))}
            enterKeyHint="done"
            autoComplete="off"
            id="rule.command"
          />
        </Section>
      )}
      {kind === 'switch' && (
        <Section look="card">
          <ChoiceList
            label={translate('Device command')}
            options={[
              { value: 'enable', label: translate('Turn on') },
              { value: 'disable', label: translate('Turn off') },
            ]}
            value={rule.action}
            onChoose={(action) => action !== rule.action && scripts.setAction(script, id, action)}
            id="rule.action"
          />
        </Section>
      )}
      <Section look="card">
        <Row title={translate('Send command')} isAction hidesChevron onPress={runRule} id="rule.run" />
      </Section>
      <RemoveRow
        question={translate('Remove rule?')}
        onRemove={() => void scripts.removeRule(script, id)}
        id="rule.remove"
      />
    </SettingsPage>
  );
});
