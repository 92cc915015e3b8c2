import { useState } from 'react';
import { StatusPill } from '../../../src/ui/basics/StatusPill';
import { CheckRow } from '../../../src/ui/rows/CheckRow';
import { ConnectionScope } from '../../../src/ui/rows/ConnectionScope';
import { RangeRow } from '../../../src/ui/rows/RangeRow';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';
import { SwitchRow } from '../../../src/ui/rows/SwitchRow';
import { useBound, useCommand } from '../useBound';

export function Plain() {
  const [count, setCount] = useState(0);
  return (
    <Section
      title="Система"
      help={{ title: 'Система', text: 'Контроллер, к которому подключены устройства.' }}
      footer="Изменения вступят в силу после перезагрузки контроллера."
    >
      <Row title="Название" value="Дом у озера" onPress={() => setCount(count + 1)} id="name" />
      <Row title="Серийный номер" value="123456789QC4" />
      <Row title="Облако" value={<StatusPill isGood>На связи</StatusPill>} />
      <Row title="Резервный канал" value={<StatusPill>Не подключён</StatusPill>} />
      <Row
        title="Наружный датчик температуры в тени"
        value="Проводной датчик NTC 10K, вход 3"
        onPress={() => setCount(count + 1)}
      />
      <Row
        title="Журнал"
        leading="qci-journals"
        description="События за последние 30 дней"
        onPress={() => setCount(count + 1)}
      />
      <Row title="Нажатий" value={String(count)} isDisabled whyNot="Считает только касания." />
    </Section>
  );
}

export function Switches() {
  const first = useBound(true);
  const second = useBound(false);
  const held = useBound(true, { isEnabled: false, whyNot: 'Этим управляет программа «Отпуск».' });
  return (
    <Section title="Уведомления" look="card" footer="Касается только этого телефона.">
      <SwitchRow title="Отключение питания" bound={first} id="power" />
      <SwitchRow
        title="Низкая температура"
        help={{ title: 'Низкая температура', points: ['Ниже порога датчика.', 'Дольше пяти минут.'] }}
        description="Когда в помещении становится холоднее порога"
        bound={second}
      />
      <SwitchRow title="Защита от замерзания" bound={held} id="held" />
    </Section>
  );
}

export function Offline() {
  const switched = useBound(true);
  return (
    <ConnectionScope isOnline={false} isOwnSystem={false}>
      <Section title="Без связи">
        <SwitchRow title="Отопление" bound={switched} needsConnection id="offline.switch" />
        <Row title="Датчик" value="Гостиная" needsConnection onPress={() => switched.set(false)} id="offline.row" />
        <SwitchRow title="Показывать на главной" bound={switched} id="online.switch" />
      </Section>
    </ConnectionScope>
  );
}

export function Tall() {
  return (
    <Section>
      <Row title="Первая" height={4} id="first" onPress={() => {}} />
      <Row title="Вторая" />
    </Section>
  );
}

export function Limits() {
  const [ticked, setTicked] = useState(['Протечка']);
  return (
    <Section title="Датчик" look="card">
      <RangeRow title="Пределы" low={18} high={24.5} min={-40} max={100} unit="°C" onPress={() => {}} />
      <RangeRow low={1.5} high={2} min={0.1} max={4.9} unit="бар" onPress={() => {}} />
      {['Протечка', 'Дым'].map((title) => (
        <CheckRow
          key={title}
          title={title}
          isChecked={ticked.includes(title)}
          onChange={(isOn) => setTicked(isOn ? [...ticked, title] : ticked.filter((other) => other !== title))}
        />
      ))}
    </Section>
  );
}

/** The first command succeeds, the second fails, the third never ends. */
export function Commands() {
  return (
    <Section title="Команды">
      <SwitchRow title="Получается" bound={useCommand(true)} id="taken" />
      <SwitchRow title="Не получается" bound={useCommand(false)} id="refused" />
      <SwitchRow title="Долго" bound={useCommand(true, 1e6)} id="endless" />
    </Section>
  );
}
