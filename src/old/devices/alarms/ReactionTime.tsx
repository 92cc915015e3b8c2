import { observer } from 'mobx-react-lite';
import { resetReaction, untilReset } from '../../../controls/old/resetReaction';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeCommands } from '../../../core/api/old/commands';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { TimedChoice } from '../../../ui/choices/TimedChoice';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { SettingsPage } from '../parts/SettingsPage';

const bindTime = (holder: ObjectHolder) =>
  bindDevice(holder, { at: 'config.pau_alarm_delay', type: 'integer', command: programmeCommands.reactionOnSensors });

/** How long a device stays switched after an alarm. */
export const ReactionTimeRow = observer(function ReactionTimeRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { value: seconds = 0 } = bindTime(holder);
  const texts = new Map([
    [0, 'for reaction time'],
    [untilReset, 'on reaction until reset'],
  ]);
  return (
    <Row
      title={translate('Time')}
      value={translate(texts.get(seconds) ?? 'for {} sec', seconds)}
      needsConnection
      onPress={() => void navigator.push(ReactionTimePage, { holder })}
      id="reaction.time"
    />
  );
});

const ReactionTimePage = observer(function ReactionTimePage({ holder }: HolderProps) {
  return (
    <SettingsPage title={translate('Time')}>
      <Section title={translate('Limits')} look="card">
        <TimedChoice
          bound={bindTime(holder)}
          fixedOptions={[
            { value: 0, label: translate('For reaction time') },
            { value: untilReset, label: translate('On reaction until reset') },
          ]}
          label={(seconds) => (seconds ? translate('Turn for {} sec', seconds) : translate('Turn for a time'))}
          min={1}
          max={9999}
        />
      </Section>
    </SettingsPage>
  );
});

export const ResetReactionRow = observer(function ResetReactionRow({ holder }: HolderProps) {
  const services = useServices();
  if (bindTime(holder).value !== untilReset) return null;
  return (
    <Row
      title={translate('Сброс реакции')}
      isAction
      hidesChevron
      needsConnection
      onPress={() => resetReaction(services, holder.record)}
      id="reaction.reset"
    />
  );
});
