import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import { kindCodeOf } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { outputDelay, setOutputDelay } from '../../../core/objects/old/outputs';
import { translate } from '../../../core/texts/translate';
import { TimedChoice } from '../../../ui/choices/TimedChoice';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SettingsPage } from '../parts/SettingsPage';

const maxSeconds = 9999;

const switchTexts = { hold: 'Turn and hold', timed: 'Turn for a time', seconds: 'Turn for {} sec' };
const openTexts = { hold: 'Open and hold', timed: 'Open for a time', seconds: 'Open for {} sec' };
/** The kind of output that opens something, such as a valve. */
const valveKind = 6753;
const textsOf = (record: ObjectRecord) => (kindCodeOf(record) === valveKind ? openTexts : switchTexts);

/** Whether an output stays on, or switches itself off after a time. */
export const ModeSection = observer(function ModeSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const { hold, seconds } = textsOf(record);
  const delay = outputDelay(record);
  return (
    <Section title={translate('Handle')} look="card">
      <Row
        title={translate('Mode')}
        value={delay ? translate(seconds, delay) : translate(hold)}
        onPress={() => void navigator.push(ModePage, { holder })}
        needsConnection
        id="output.mode"
      />
    </Section>
  );
});

const ModePage = observer(function ModePage({ holder }: HolderProps) {
  const { hold, timed, seconds } = textsOf(holder.record);
  const bound = bind(
    () => outputDelay(holder.record) ?? 0,
    (delay) => setOutputDelay(holder, delay),
  );
  return (
    <SettingsPage title={translate('Mode')}>
      <Section title={translate('Mode')} look="card">
        <TimedChoice
          bound={bound}
          fixedOptions={[{ value: 0, label: translate(hold) }]}
          label={(delay) => (delay ? translate(seconds, delay) : translate(timed))}
          max={maxSeconds}
        />
      </Section>
    </SettingsPage>
  );
});
