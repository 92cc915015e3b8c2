import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { CheckRow } from '../../../ui/rows/CheckRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from '../journals.module.css';
import type { HistoryFilters } from './recordHistory';

/** A controller's own events, in the order of their codes, which start at 1. */
const eventGroups = [
  {
    title: 'Phone calls and SMS',
    filter: 'callSms',
    events: ['Incoming SMS', 'Outgoing SMS', 'Incoming phone calls', 'Outgoing phone calls'],
  },
  { title: 'Notification', filter: 'mail', events: ['Connection notifications'] },
  { title: 'System events', filter: 'systemEvent', events: ['Guard', 'Others'] },
] as const;

interface HistoryFiltersPageProps extends HolderProps {
  filters: HistoryFilters;
  close: (filters?: HistoryFilters) => void;
}

/** Filters a controller's events by kind and by device. */
export default observer(function HistoryFiltersPage({ holder, filters, close }: HistoryFiltersPageProps) {
  const navigator = useNavigator();
  const [draft, setDraft] = useState(filters);
  const { devices } = draft;
  const pickDevices = async () => {
    const id = holder.record.systemId ?? holder.id;
    const picked = await pickRecord(navigator, {
      list: 'list',
      params: { id_system: id, is_hidden: false, local_id_object_type: [2], local_id_object_group: [0, 1, 2] },
      title: translate('Devices'),
      chosen: devices,
      isMultiple: true,
    });
    if (picked) setDraft({ ...draft, devices: picked });
  };
  const apply = (
    <Button kind="text" label={translate('Apply')} onPress={() => close(draft)} id="journal.filters.apply" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Filters')} action={apply} />}>
      <div className={styles.filters}>
        {eventGroups.map(({ title, filter, events }) => (
          <Section key={filter} title={translate(title)} look="card">
            {events.map((event, at) => {
              const code = at + 1;
              const otherCodes = draft[filter].filter((one) => one !== code);
              return (
                <CheckRow
                  key={event}
                  title={translate(event)}
                  isChecked={otherCodes.length < draft[filter].length}
                  onChange={(isOn) =>
                    setDraft({ ...draft, [filter]: isOn ? [...otherCodes, code].toSorted() : otherCodes })
                  }
                  id={`journal.filters.${filter}.${code}`}
                />
              );
            })}
          </Section>
        ))}
        <Section title={translate('Devices')} look="card">
          <Row
            title={translate('Devices')}
            value={devices.length ? devices.map(({ name }) => name).join(', ') : translate('Select')}
            onPress={() => void pickDevices()}
            id="journal.filters.devices"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
