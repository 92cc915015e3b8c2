import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { ObjectPages } from '../../../core/lists/old/oldLists';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageEnd } from '../../../ui/lists/PageEnd';
import { useHolder } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { CheckRow } from '../../../ui/rows/CheckRow';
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
  const [draft, setDraft] = useState(filters);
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
        <Devices holder={holder} chosen={draft.devices} onChange={(devices) => setDraft({ ...draft, devices })} />
      </div>
    </PageFrame>
  );
});

interface DevicesProps extends HolderProps {
  /** Without any, the events of all devices are shown. */
  chosen: readonly ObjectRecord[];
  onChange: (devices: readonly ObjectRecord[]) => void;
}

/** The devices of the controller. */
const Devices = observer(function Devices({ holder, chosen, onChange }: DevicesProps) {
  const { oldCabinet } = useApp();
  const list = useHolder(() => {
    const id = holder.record.systemId ?? holder.id;
    const params = { id_system: id, is_hidden: false, local_id_object_type: [2], local_id_object_group: [0, 1, 2] };
    return new ObjectPages(
      oldCabinet,
      'list',
      params,
      chosen.map(({ json }) => json),
    );
  });
  return (
    <>
      <Section title={translate('Devices')} look="card">
        {list.visible.map((json) => {
          const device = parseObjectRecord(json);
          const others = chosen.filter(({ id }) => id !== device.id);
          return (
            <CheckRow
              key={device.id}
              title={device.name}
              isChecked={others.length < chosen.length}
              onChange={(isOn) => onChange(isOn ? [...others, device] : others)}
              id={`journal.filters.device.${device.id}`}
            />
          );
        })}
      </Section>
      <PageEnd list={list} />
    </>
  );
});
