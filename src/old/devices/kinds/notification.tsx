import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeCommands } from '../../../core/api/old/commands';
import { NotificationProgrammeRecord } from '../../../core/model/old/records/programmes';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { bindPhoneNotices, phoneUsersOf } from '../../../core/objects/old/phoneUsers';
import { twoDigits } from '../../../core/texts/dateText';
import { translate } from '../../../core/texts/translate';
import { pickDateTime, presentTime } from '../../../ui/dates/pickDateTime';
import { pickFromWheel } from '../../../ui/dates/pickFromWheel';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { StateHead } from '../parts/StateHead';

const PhoneUsersPage = lazy(() => import('../phones/PhoneUsersPage'));

const command = programmeCommands.notification;

/** How often a controller reports that all is well. The code 8 is unused. */
const reportIntervals: readonly (readonly [code: number, text: string])[] = [
  [0, 'No autoInfos'],
  [1, 'Once per 1 day'],
  [2, 'Once per 2 day'],
  [3, 'Once per 3 day'],
  [4, 'Once per 4 day'],
  [5, 'Once per 5 day'],
  [6, 'Once per 6 day'],
  [7, 'Once per weeky'],
  [9, 'Twice a day'],
];
const recallCounts: typeof reportIntervals = [
  [0, 'No recalls'],
  [1, 'Recall once'],
  [2, 'recall 2 times'],
  [3, 'recall 3 times'],
  [4, 'recall 4 times'],
  [5, 'recall 5 times'],
];

/** The programme that calls people and sends them text messages. */
export default observer(function NotificationProgramme({ holder }: HolderProps) {
  const notices = bindPhoneNotices(holder);
  return (
    <>
      <StateHead holder={holder} onPress={() => notices.set(!notices.value)} id="notices.state" />
      <PhoneNotices holder={holder} hasObjectRows />
      <JournalSection holder={holder} />
    </>
  );
});

interface PhoneNoticesProps extends HolderProps {
  /** Adds the rows that all programmes have. */
  hasObjectRows?: boolean;
}

/** The settings of a controller's calls and text messages: their times, and the people who get them. */
export const PhoneNotices = observer(function PhoneNotices({ holder, hasObjectRows }: PhoneNoticesProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const notices = bindPhoneNotices(holder);
  const [hour, minute] = record instanceof NotificationProgrammeRecord ? record.aliveReportTime : [];
  const hasTime = hour !== undefined && minute !== undefined;

  const choiceRow = (title: string, key: string, choices: typeof reportIntervals) => {
    const bound = bindDevice(holder, { at: `config.${key}`, type: 'integer', command });
    const options = choices.map(([value, text]) => ({ value, label: translate(text) }));
    const chosenOption = options.find(({ value }) => value === bound.value);
    return (
      <PickerRow
        title={translate(title)}
        value={chosenOption?.label}
        bound={bound}
        pick={async () => {
          const code = await pickFromWheel(navigator, { title: translate(title), options, value: chosenOption?.value });
          return code === bound.value ? undefined : code;
        }}
        needsConnection
        id={`notices.${key}`}
      />
    );
  };
  const pickTime = async () => {
    const value = hasTime ? { ...presentTime('time'), hour, minute } : undefined;
    const picked = await pickDateTime(navigator, { kind: 'time', value });
    if (!picked || (picked.hour === hour && picked.minute === minute)) return;
    const time = [picked.hour, picked.minute];
    void holder.change({ 'config.cfg_atime': time }, command, { cfg_atime: time });
  };
  return (
    <>
      <Section title={translate('Global')} look="card">
        <SwitchRow title={translate('Notifictaions')} bound={notices} needsConnection id="notices.cfg_gnotif" />
        {hasObjectRows && <FavoriteRow holder={holder} />}
        {choiceRow('Autoinfo', 'cfg_alive', reportIntervals)}
        {choiceRow('Recall', 'cfg_recal', recallCounts)}
        <SwitchRow
          title={translate('Return to norm notification')}
          bound={bindDevice(holder, { at: 'config.cfg_retnorm', type: 'flag', command, missing: false })}
          needsConnection
          id="notices.cfg_retnorm"
        />
        <Row
          title={translate('Autoinfo time')}
          value={hasTime && `${hour}:${twoDigits(minute)}`}
          needsConnection
          onPress={() => void pickTime()}
          id="notices.cfg_atime"
        />
        {hasObjectRows && <AccessRow holder={holder} />}
      </Section>
      <Section title={translate('User list')} look="card">
        <Row
          title={translate('Users')}
          value={String(phoneUsersOf(holder).length)}
          needsConnection
          onPress={() => void navigator.push(PhoneUsersPage, { holder })}
          id="notices.users"
        />
      </Section>
    </>
  );
});
