import { useState } from 'react';
import { EmptyState } from '../../../src/ui/states/EmptyState';
import { ErrorBox } from '../../../src/ui/states/ErrorBox';
import { ProgressCard } from '../../../src/ui/states/ProgressCard';
import { ProgressLine } from '../../../src/ui/states/ProgressLine';
import { Skeleton } from '../../../src/ui/states/Skeleton';
import { StateBanner } from '../../../src/ui/states/StateBanner';

export function Empty() {
  return (
    <EmptyState
      icon="qci-system"
      title="Здесь пока ничего нет"
      hint="Добавьте систему, и её устройства появятся в этом списке."
      action={{ label: 'Добавить систему', onPress: () => {} }}
    />
  );
}

export function Banners() {
  const [isArmed, setArmed] = useState(false);
  return (
    <div style={{ display: 'grid', gap: 10 }}>
      <StateBanner
        label={isArmed ? 'Под охраной' : 'Снято с охраны'}
        colour={isArmed ? '#0BC40B' : '#8E8E93'}
        onPress={() => setArmed(!isArmed)}
        id="armed"
      />
      <StateBanner label="Нагрев до заданной температуры по датчику" colour="#FF9800" />
    </div>
  );
}

export function Lines() {
  return (
    <>
      <ProgressLine isBusy />
      <ProgressLine isBusy={false} />
    </>
  );
}

export function Placeholders() {
  return (['list', 'cards', 'settings', 'board'] as const).map((kind) => <Skeleton key={kind} kind={kind} rows={4} />);
}

export function Reports() {
  return (
    <div style={{ display: 'grid', gap: 12, padding: 15 }}>
      <ProgressCard title="Обновление прошивки" percent={40} status="Передача файла" />
      <ProgressCard title="Резервная копия" status="Ожидание ответа системы" />
      <ErrorBox text="Не удалось получить список резервных копий." onRetry={() => {}} />
    </div>
  );
}
