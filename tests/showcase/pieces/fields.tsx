/*
 * Shows the fields for text, numbers, ranges, places and modes, and the editors that open over the
 * page. Fields that take a callback are held by useState, those that edit a bound value by
 * useBound. Editors has no field of its own: its buttons open an editor through the navigator and
 * print the result as JSON, whether it comes as a promise or through a callback.
 */
import { useState } from 'react';
import { ModeOptions } from '../../../src/controls/modes/ModeOptions';
import { passwordFilter } from '../../../src/features/signIn/passwordRules';
import { Button } from '../../../src/ui/basics/Button';
import { CommittedField } from '../../../src/ui/fields/CommittedField';
import { Description } from '../../../src/ui/fields/Description';
import { editLimits } from '../../../src/ui/fields/editLimits';
import { editNumber } from '../../../src/ui/fields/editNumber';
import { phoneNumber } from '../../../src/ui/fields/inputFilters';
import { NumberEditor } from '../../../src/ui/fields/NumberEditor';
import { pickNumber } from '../../../src/ui/fields/pickNumber';
import { PointField } from '../../../src/ui/fields/PointField';
import type { Position } from '../../../src/ui/fields/position';
import { PositionField } from '../../../src/ui/fields/PositionField';
import { RangeField } from '../../../src/ui/fields/RangeField';
import { SearchField } from '../../../src/ui/fields/SearchField';
import { TextField } from '../../../src/ui/fields/TextField';
import { useNavigator } from '../../../src/ui/navigation/page';
import { NumberRow } from '../../../src/ui/rows/NumberRow';
import { Section } from '../../../src/ui/rows/Section';
import { useBound } from '../useBound';

/**
 * `as const` keeps 'grid' a literal type, which the style property asks for.
 */
const column = { display: 'grid', gap: 16, padding: 16 } as const;

/**
 * Text fields that report each change, and at the end one that reports only what was committed.
 * The output below it shows the accepted text, so it can be compared with what is being typed.
 */
export function Texts() {
  const [name, setName] = useState('Дом у озера');
  // Empty at first, so the placeholder is visible. What is typed passes through the phoneNumber
  // filter.
  const [phone, setPhone] = useState('');
  // Twelve characters, so no error at first. Shortening it to seven brings the error up, since the
  // check is for fewer than eight.
  const [password, setPassword] = useState('warm-house-1');
  // Changes on commit alone. Empty text isn't accepted, so the room keeps its last name.
  const [text, setText] = useState('Котельная');
  return (
    <div style={column}>
      <SearchField id="search" />
      <TextField label="Название" value={name} onChange={setName} id="name" />
      <TextField
        placeholder="+7 900 000-00-00"
        kind="phone"
        value={phone}
        onChange={setPhone}
        filter={phoneNumber}
        id="phone"
      />
      <TextField
        label="Пароль"
        kind="password"
        value={password}
        onChange={setPassword}
        filter={passwordFilter}
        error={password.length < 8 ? 'Не меньше восьми знаков' : undefined}
        id="password"
      />
      <CommittedField label="Помещение" text={text} onCommit={setText} accepts={(typed) => typed !== ''} id="room" />
      <output data-testid="room.taken">{text}</output>
    </div>
  );
}

/**
 * The same field in its row look: with a label, with just a placeholder, and disabled with a
 * reason. The last two ignore changes, so their values stay as given here.
 */
export function TextRows() {
  const [name, setName] = useState('Дом у озера');
  return (
    <Section title="Система" look="card">
      <TextField look="row" label="Название" value={name} onChange={setName} />
      <TextField look="row" placeholder="Пароль" kind="password" value="" onChange={() => {}} />
      <TextField look="row" label="Адрес" value="Ленина, 5" onChange={() => {}} isDisabled whyNot="Только владелец" />
    </Section>
  );
}

/**
 * One number with a slider, a range with two ends, and a range field with a high end only.
 */
export function Numbers() {
  const setpoint = useBound(21.5);
  const low = useBound(18);
  const high = useBound(24.5);
  // Without `low` the same field edits a single threshold, from 0 to 100 %.
  const single = useBound(70);
  // Shared by two fields. The setpoint spreads it and then narrows the limits to 5 and 30; since
  // later properties win, `min` and `max` have to follow the spread.
  const range = { min: -40, max: 100, step: 0.5, unit: '°C' };
  return (
    <>
      <Section look="card">
        <div style={{ padding: 16 }}>
          <NumberEditor label="Уставка" bound={setpoint} range={{ ...range, min: 5, max: 30 }} hasSlider />
        </div>
      </Section>
      <Section title="Пределы" look="card">
        <div style={{ padding: 16 }}>
          <RangeField low={low} high={high} range={range} />
        </div>
      </Section>
      <Section title="Порог" look="card">
        <div style={{ padding: 16 }}>
          <RangeField high={single} range={{ min: 0, max: 100, step: 1, unit: '%' }} />
        </div>
      </Section>
    </>
  );
}

/** Buttons that open an editor, and its result. */
export function Editors() {
  const navigator = useNavigator();
  const [answer, setAnswer] = useState('');
  // JSON.stringify gives undefined for undefined, so an editor that answers without a value shows
  // as 'nothing'. The number 0 shows as '0' and can't be mistaken for it.
  const showResult = (value: unknown) => setAnswer(JSON.stringify(value) ?? 'nothing');
  // For pickers that answer with a promise. editNumber and editLimits get showResult itself as
  // their callback.
  const showResultOf = (question: Promise<unknown>) => void question.then(showResult);
  // Spread into two of the editors. In the number editor `min: -100` comes after the spread and
  // replaces the 0; placed before it, negative corrections would be out of range.
  const temperature = { min: 0, max: 100, unit: '°C' };
  // Handed over through `read`, and not changed by an answer, so the editor opens with 21.5 and 50
  // each time.
  const limits = { low: 21.5, high: 50 };
  return (
    <div style={column}>
      <Button
        id="pick"
        label="Шаги"
        onPress={() =>
          showResultOf(pickNumber(navigator, { title: 'Задержка', value: 45, step: 1, min: 0, max: 100, wraps: true }))
        }
      />
      <Button
        id="number"
        label="Число"
        onPress={() =>
          editNumber(
            navigator,
            {
              title: 'Поправка',
              value: 2,
              step: 0.1,
              hint: 'Прибавляется к показанию датчика',
              description: 'Сверьте показание с точным термометром.',
              ...temperature,
              min: -100,
            },
            showResult,
          )
        }
      />
      <Button
        id="limits"
        label="Пределы"
        onPress={() => editLimits(navigator, { read: () => limits, gap: 2.1, step: 0.1, ...temperature }, showResult)}
      />
      <output data-testid="answer">{answer}</output>
    </div>
  );
}

/**
 * The position is the value: 0 is "Выключен" and 6 is "По расписанию". Reordering the names would
 * change what the initial values below select.
 */
const modes = ['Выключен', 'Экономичный', 'Стандартный', 'Комфортный', 'Летний режим', 'По запросу', 'По расписанию'];

/**
 * A mode choice that can be changed and one that can't, then a long locked description and a short
 * one.
 */
export function Modes() {
  const mode = useBound(1);
  // Disabled through the bound value and not through a property of the field. Its value 2 is the
  // last of the three options that this field gets.
  const held = useBound(2, { isEnabled: false });
  const options = modes.map((label, value) => ({ value, label }));
  return (
    <Section look="card">
      <ModeOptions id="working-mode" label="Режим" bound={mode} options={options} />
      <ModeOptions label="Режим" bound={held} options={options.slice(0, 3)} />
      <div style={{ padding: 15 }}>
        <Description text={note} isLocked whyNot="Этим управляет программа «Отпуск»." />
      </div>
      <div style={{ padding: 15 }}>
        <Description text="Короткое пояснение." />
      </div>
    </Section>
  );
}

/**
 * Declared below Modes, which works because Modes reads it during render, after the module has
 * run. It is long on purpose in comparison with the other text, to show how Description treats
 * many lines.
 */
const note =
  'Контур держит выбранную температуру, пока не изменится режим. В экономичном режиме ночью прохладнее, а днём ' +
  'теплее; в летнем режиме отопление выключено, и греется только вода. По запросу контур включается сам, когда этого ' +
  'просит термостат в комнате.';

/**
 * Fields for a position on the map and a point value, and a number row. The outside value begins
 * negative, so the field has to handle a minus sign along with its one decimal.
 */
export function Places() {
  // Latitude and longitude are one bound value, so they change together and can't be stored half
  // updated.
  const place = useBound<Position>({ latitude: 55.751244, longitude: 37.618423 });
  const outside = useBound(-15);
  const setpoint = useBound(45);
  return (
    <>
      <div style={column}>
        <PositionField label="Место" bound={place} id="place" />
        <PointField label="Улица 1" bound={outside} decimals={1} />
      </div>
      <Section look="card">
        <NumberRow title="Уставка" bound={setpoint} range={{ min: 5, max: 80, step: 0.5, unit: '°C' }} id="setpoint" />
      </Section>
    </>
  );
}
