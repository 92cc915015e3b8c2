/*
 * Shows the ways to choose something: option rows, lists, segments, menus, chips, hints, timed
 * choices and the filter and sort forms. Rows that edit a bound value get one from useBound, while
 * the other parts take a value and a callback and are held by useState. Several pieces print what
 * was chosen or sent in a footer or label, so that the outcome of a tap can be read from the page.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { bind } from '../../../src/core/bound';
import { ActionList } from '../../../src/ui/choices/ActionList';
import { Chips } from '../../../src/ui/choices/Chips';
import { ChoiceList } from '../../../src/ui/choices/ChoiceList';
import { FilterForm } from '../../../src/ui/choices/FilterForm';
import type { FilterGroup } from '../../../src/ui/choices/filters';
import { Hint } from '../../../src/ui/choices/Hint';
import { PopupMenu } from '../../../src/ui/choices/PopupMenu';
import { Segments } from '../../../src/ui/choices/Segments';
import { SortForm, type SortGroup } from '../../../src/ui/choices/SortForm';
import { TimedChoice } from '../../../src/ui/choices/TimedChoice';
import { OptionRow } from '../../../src/ui/rows/OptionRow';
import { Section } from '../../../src/ui/rows/Section';
import { useBound } from '../useBound';

const steps = [
  { value: '0.1', label: '0,1 °C' },
  { value: '0.5', label: '0,5 °C' },
  { value: '1', label: '1 °C' },
];

/**
 * A row with a description for its options, and one whose value 7 matches none of its options.
 */
export function Options() {
  const step = useBound('0.5');
  const sound = useBound<number>(7);
  const [reports, setReports] = useState<string[]>([]);
  // Stands between the row and `step` to record the writes. Choosing 0.1 and then 1 leaves
  // "Выбрано: 0.1 1" in the footer, and a value written twice would appear twice.
  const counted = bind(
    () => step.value,
    (value) => {
      // The value itself must still be passed on, or the row would stay at 0.5.
      step.set(value);
      setReports([...reports, value]);
    },
  );
  return (
    <Section title="Настройки" look="card" footer={`Выбрано: ${reports.join(' ')}`}>
      <OptionRow
        title="Шаг уставки"
        bound={counted}
        options={steps}
        describe={(value) => `Уставка меняется на ${value} °C за одно нажатие.`}
        id="step"
      />
      <OptionRow title="Звук сирены" bound={sound} options={[{ value: 1, label: 'До снятия с охраны' }]} />
    </Section>
  );
}

/**
 * Made once for the module, since both Long and Filters use it. The value equals the index, so
 * 1500 is "Система 1500".
 */
const systems = Array.from({ length: 2000 }, (_, at) => ({ value: at, label: `Система ${at}` }));

/**
 * Long lists whose chosen option lies far from the top: 90 of 0 to 99, and 1500 of 0 to 1999. They
 * show whether the list opens at the choice and stays quick.
 */
export function Long() {
  const few = useBound(90);
  const many = useBound(1500);
  return (
    <Section look="card">
      <OptionRow title="Сто систем" bound={few} options={systems.slice(0, 100)} id="few" />
      <OptionRow title="Две тысячи систем" bound={many} options={systems} id="many" />
    </Section>
  );
}

/**
 * Starts with no choice at all, a state that can't be reached again by tapping an option. One
 * option has a description and the other has none, so both heights are seen together.
 */
export function List() {
  const [mode, setMode] = useState<string>();
  return (
    <Section title="Режим света" look="card" footer="Действует, пока система под охраной.">
      <ChoiceList
        label="Режим света"
        options={[
          { value: 'on', label: 'Гореть при охране' },
          { value: 'blink', label: 'Мигать при охране', description: 'Раз в две секунды' },
        ]}
        value={mode}
        onChoose={setMode}
      />
    </Section>
  );
}

/**
 * Three segments with labels of different length, controlled by `view`.
 */
export function Sides() {
  const [view, setView] = useState('board');
  return (
    <div style={{ padding: 15 }}>
      <Segments
        label="Вид"
        options={[
          { value: 'board', label: 'Доска' },
          { value: 'list', label: 'Список' },
          { value: 'plan', label: 'План дома' },
        ]}
        value={view}
        onChange={setView}
        id="view"
      />
    </div>
  );
}

/**
 * The button sits at the right edge, where a menu has the least room to open. The first group
 * works as a choice between two desks, the second holds plain actions.
 */
export function Popup() {
  const [desk, setDesk] = useState(1);
  return (
    <div style={{ display: 'flex', justifyContent: 'end', padding: 15 }}>
      <PopupMenu
        button={{ label: 'Вид', kind: 'round', icon: 'qci-widgets' }}
        label="Вид"
        groups={[
          [1, 2].map((id) => ({
            id: `desk.${id}`,
            label: id === 1 ? 'Дом у озера' : 'Мастерская',
            isSelected: id === desk,
            // The menu is built anew from `desk` in the render that follows, which moves the
            // selected mark to the tapped item.
            onPress: () => setDesk(id),
          })),
          [
            { id: 'rename', label: 'Переименовать', icon: 'qci-widget-rename', onPress: () => {} },
            { id: 'delete', label: 'Удалить', icon: 'qelvo-icon-trash-can', isDestructive: true, onPress: () => {} },
          ],
        ]}
      />
    </div>
  );
}

/**
 * Actions of each sort in one list: with a chevron, asynchronous, disabled and main.
 */
export function Actions() {
  const [done, setDone] = useState(0);
  // Returns a promise that settles after a second, so the list can tell how long the action runs.
  // The count in the last label goes up before the promise resolves.
  const wait = () => new Promise<void>((resolve) => setTimeout(resolve, 1000)).then(() => setDone(done + 1));
  return (
    <div style={{ padding: 15 }}>
      <ActionList
        items={[
          {
            label: 'Датчик',
            subtitle: 'Температура, влажность, протечка',
            icon: 'qci-all-analog-sensors',
            hasChevron: true,
            // Returns nothing, unlike `wait`, so there is no running time to show.
            onPress: () => {},
          },
          { label: 'Найти заново', icon: 'qci-search', onPress: wait },
          { label: 'Удалить', icon: 'qelvo-icon-trash-can', kind: 'danger', isDisabled: true, onPress: () => {} },
          { label: `Готово (${done})`, kind: 'main', onPress: wait },
        ]}
      />
    </div>
  );
}

/**
 * The first chip opens a menu and has no selected state; the others come from `names` and act as a
 * choice of one.
 */
export function Strip() {
  const [chosen, setChosen] = useState('all');
  const names = { all: 'Все', attention: 'Требуют внимания', favourite: 'Избранное', hidden: 'Скрытые' };
  return (
    <Chips
      chips={[
        {
          id: 'sort',
          label: 'По системам',
          icon: 'qci-sliders',
          menu: [[{ id: 'type', label: 'По типу', onPress: () => {} }]],
        },
        ...Object.entries(names).map(([id, label]) => ({
          id,
          label,
          isSelected: id === chosen,
          // Sets the id and doesn't toggle, so tapping the chosen chip again leaves it chosen.
          onPress: () => setChosen(id),
        })),
      ]}
    />
  );
}

/**
 * Hints at the left edge, in the middle and at the right edge, to show that a bubble stays on the
 * screen wherever its button is. The middle one has words of its own as the button.
 */
export function Hints() {
  return (
    <div style={{ display: 'flex', justifyContent: 'space-between', padding: 15 }}>
      <Hint text="Реле замыкает цепь котла." />
      <Hint text="Проверьте питание датчика и поднесите его ближе к контроллеру.">Не получилось</Hint>
      <Hint text="Цифровая шина управляет горелкой плавно." />
    </div>
  );
}

/**
 * An observer, because the footer reads `hold.value` during render and has to follow what the
 * choice writes. The value 0 belongs to the fixed option; other values are seconds, up to 9999,
 * and the label has a wording for when no time is known yet.
 */
export const Timed = observer(function Timed() {
  const hold = useBound(0);
  return (
    <Section title="Режим" look="card" footer={`Передано: ${hold.value}`}>
      <TimedChoice
        bound={hold}
        fixedOptions={[{ value: 0, label: 'Открыть и удерживать' }]}
        label={(seconds) => (seconds === undefined ? 'Открыть на время' : `Открыть на ${seconds} с`)}
        max={9999}
      />
    </Section>
  );
});

/**
 * A short group next to one of 2000 cases, which is marked `isLong`. In both, all cases are on
 * while the group itself isn't enabled.
 */
export function Filters() {
  const [groups, setGroups] = useState<readonly FilterGroup[]>([
    {
      title: 'Связь',
      cases: ['На связи', 'Без связи'].map((title) => ({ title, isOn: true })),
      isEnabled: false,
    },
    {
      title: 'Системы',
      cases: systems.map(({ label }) => ({ title: label, isOn: true })),
      isEnabled: false,
      isLong: true,
    },
  ]);
  // No option is on at first, so the form also has to show an order that hasn't been chosen.
  const [order, setOrder] = useState<readonly SortGroup[]>([
    { title: 'Порядок', options: ['Сначала тревоги', 'По типу'].map((title) => ({ title, isOn: false })) },
  ]);
  return (
    <>
      <FilterForm groups={groups} onChange={setGroups} />
      <SortForm groups={order} onChange={setOrder} />
    </>
  );
}
