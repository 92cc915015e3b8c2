import { useState } from 'react';
import { ChoiceList } from '../../../src/ui/choices/ChoiceList';
import { PopupMenu } from '../../../src/ui/choices/PopupMenu';
import { Segments } from '../../../src/ui/choices/Segments';
import { OptionRow } from '../../../src/ui/rows/OptionRow';
import { Section } from '../../../src/ui/rows/Section';
import { useBound } from '../useBound';

const steps = [
  { value: '0.1', label: '0,1 °C' },
  { value: '0.5', label: '0,5 °C' },
  { value: '1', label: '1 °C' },
];

export function Options() {
  const step = useBound('0.5');
  const sound = useBound<number>(7);
  return (
    <Section title="Настройки" look="card">
      <OptionRow
        title="Шаг уставки"
        bound={step}
        options={steps}
        describe={(value) => `Уставка меняется на ${value} °C за одно нажатие.`}
        id="step"
      />
      <OptionRow title="Звук сирены" bound={sound} options={[{ value: 1, label: 'До снятия с охраны' }]} />
    </Section>
  );
}

const systems = Array.from({ length: 2000 }, (_, at) => ({ value: at, label: `Система ${at}` }));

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
