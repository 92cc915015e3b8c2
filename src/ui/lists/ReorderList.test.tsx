import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { draw, step } from '../navigation/testStage';
import { ReorderList } from './ReorderList';

test('a list that is removed as soon as a row is dropped reports the new order', async () => {
  const report = vi.fn();
  function Owner() {
    const [order, setOrder] = useState<number[]>();
    const items = [1, 2, 3].map((id) => ({ id, label: `${id}`, content: id }));
    return order ? <p>{order.join()}</p> : <ReorderList items={items} onOrder={setOrder} />;
  }
  addEventListener('error', report);
  await draw(<Owner />);
  const grip = document.querySelector<HTMLElement>('[data-testid="grip.1"]')!;
  grip.setPointerCapture = grip.scrollIntoView = () => undefined;
  const point = (type: string, clientY: number) =>
    step(() => grip.dispatchEvent(new PointerEvent(type, { bubbles: true, clientY })));
  await point('pointerdown', 0);
  await point('pointermove', 50);
  await point('pointerup', 50);
  removeEventListener('error', report);
  expect([document.querySelector('p')?.textContent, report.mock.calls.length]).toEqual(['2,3,1', 0]);
});
