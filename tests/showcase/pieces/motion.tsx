import { useState } from 'react';
import { AnimatedHeight } from '../../../src/ui/motion/AnimatedHeight';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';

export function Growing() {
  const [isOpen, setOpen] = useState(false);
  return (
    <Section title="Контуры" look="card">
      <AnimatedHeight>
        <Row title={isOpen ? 'Скрыть' : 'Показать все'} onPress={() => setOpen(!isOpen)} />
        {isOpen && <Row title="Тёплый пол" value="21,5 °C" />}
        {isOpen && <Row title="Радиаторы" value="45 °C" />}
      </AnimatedHeight>
    </Section>
  );
}
