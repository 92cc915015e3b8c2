/*
 * Shows the basic parts in their various looks: buttons, badges, status dots, check boxes and
 * glass panels. The pieces keep their little state in React and need nothing from the app, so they
 * work on their own.
 */
import { useState } from 'react';
import { Badge } from '../../../src/ui/basics/Badge';
import { Button } from '../../../src/ui/basics/Button';
import { CheckBox } from '../../../src/ui/basics/CheckBox';
import { GlassPanel } from '../../../src/ui/basics/GlassPanel';
import { StatusDot } from '../../../src/ui/basics/StatusDot';

/**
 * Wraps, so that a row of samples still fits a narrow phone or a larger text scale.
 */
const line = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 10, padding: '8px 15px' } as const;

export function Buttons() {
  // The first button makes itself busy and nothing ends that by itself; the plain button with the
  // eye sets it back. So the busy look can be watched for as long as needed.
  const [isBusy, setBusy] = useState(false);
  return (
    <div style={{ display: 'grid', gap: 10, padding: 15 }}>
      <Button label="Войти" isBusy={isBusy} onPress={() => setBusy(true)} />
      <Button label="Без входа" />
      <Button label="Показать пример" kind="plain" icon="qci-eye-open" onPress={() => setBusy(false)} />
      <Button label="Удалить аккаунт" kind="danger" onPress={() => {}} />
      <div style={line}>
        <Button label="Назад" kind="round" icon="back" onPress={() => {}} />
        <Button label="Отмена" kind="text" onPress={() => {}} />
        <Button label="Избранное" kind="round" icon="qci-favorite" isSelected onPress={() => {}} />
        <Button label="Включена" kind="pill" isSelected onPress={() => {}} />
        <Button label="Журнал" kind="pill" icon="qci-journals" onPress={() => {}} />
      </div>
    </div>
  );
}

/**
 * The counts run from one digit to seven and come as numbers and as strings, to show how a badge
 * copes with width and with both types. The first badge has no count at all.
 */
export function Marks() {
  // Both boxes share this one value, the second one inverted: checking "Забыть меня" calls
  // setChecked(false), which clears "Запомнить меня". One of the two is therefore always checked.
  const [isChecked, setChecked] = useState(true);
  return (
    <div style={line}>
      <Badge />
      {[1, 12, 123, '99999', '1234567'].map((count) => (
        <Badge key={count} count={count} />
      ))}
      <StatusDot state="online" />
      <StatusDot state="offline" />
      <StatusDot state="inactive" />
      <StatusDot state="unknown" />
      <CheckBox isChecked={isChecked} onChange={setChecked}>
        Запомнить меня
      </CheckBox>
      <CheckBox isChecked={!isChecked} onChange={(isNow) => setChecked(!isNow)}>
        Забыть меня
      </CheckBox>
    </div>
  );
}

/**
 * The stripes lie behind the panels because glass over a plain background would look the same as
 * an opaque panel.
 */
export function Glass() {
  return (
    <div style={{ ...line, background: 'repeating-linear-gradient(45deg, var(--accent) 0 6px, transparent 6px 20px)' }}>
      <GlassPanel hasShadow padding={4}>
        <Button label="Поделиться" kind="text" icon="qelvo-icon-share" onPress={() => {}} />
      </GlassPanel>
      <GlassPanel radius={26} padding={16} hasShadow>
        Панель над страницей
      </GlassPanel>
    </div>
  );
}
