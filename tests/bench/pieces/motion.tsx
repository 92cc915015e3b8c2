import { useState } from 'react';
import { Button } from '../../../src/ui/basics/Button';
import { AnimatedHeight } from '../../../src/ui/motion/AnimatedHeight';
import { AutoScroll } from '../../../src/ui/motion/AutoScroll';
import { FlipCard } from '../../../src/ui/motion/FlipCard';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';

export function Flip() {
  const [isFlipped, setFlipped] = useState(false);
  const card = { padding: 20, borderRadius: 20, background: 'var(--tile)' };
  return (
    <div style={{ padding: 15 }}>
      <FlipCard
        isFlipped={isFlipped}
        front={
          <div style={card}>
            Котёл греет
            <Button label="Повернуть" kind="plain" onPress={() => setFlipped(true)} />
          </div>
        }
        back={
          <div style={card}>
            Последняя ошибка: нет
            <Button label="Назад" kind="plain" onPress={() => setFlipped(false)} />
          </div>
        }
      />
    </div>
  );
}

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

export function Wandering() {
  return (
    <Section>
      <Row title={<AutoScroll>Короткое название</AutoScroll>} />
      <Row title={<AutoScroll>Датчик температуры теплоносителя на обратном трубопроводе котельной</AutoScroll>} />
    </Section>
  );
}
