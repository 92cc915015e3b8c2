import { useState } from 'react';
import { ReorderList } from '../../../src/ui/lists/ReorderList';
import { SwipeRow } from '../../../src/ui/lists/SwipeRow';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';
import { SwitchRow } from '../../../src/ui/rows/SwitchRow';
import { useBound } from '../useBound';

const names: Record<number, string> = { 7: 'Газовый котёл', 8: 'Электрокотёл', 9: 'Пеллетный котёл', 12: 'Резервный' };

export function Swiped() {
  const [presses, setPresses] = useState(0);
  const [deleted, setDeleted] = useState(0);
  return (
    <Section title="Проекты" look="card" footer={`Открыт: ${presses}, удалён: ${deleted}`}>
      <SwipeRow
        actions={[
          {
            label: 'Удалить',
            icon: 'qelvo-icon-trash-can',
            isDestructive: true,
            onPress: () => setDeleted(deleted + 1),
            id: 'delete',
          },
        ]}
      >
        <Row title="План дома" leading="qci-projects" onPress={() => setPresses(presses + 1)} id="project" />
      </SwipeRow>
    </Section>
  );
}

export function Cascade() {
  const [ids, setIds] = useState(Object.keys(names).map(Number));
  return (
    <Section title="Каскад" look="card" footer={ids.join(' ')}>
      <ReorderList
        items={ids.map((id) => ({ id, label: names[id]!, content: <Boiler name={names[id]!} /> }))}
        onOrder={setIds}
        onRemove={(id) => setIds(ids.filter((other) => other !== id))}
      />
    </Section>
  );
}

function Boiler({ name }: { name: string }) {
  return <SwitchRow title={name} description="Ротация" bound={useBound(false)} />;
}
