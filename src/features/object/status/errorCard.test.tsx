import { expect, test } from 'vitest';
import type { App } from '../../../core/app';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { setTexts } from '../../../core/texts/translate';
import { AppContext } from '../../../ui/appContext';
import { draw, press, step, texts } from '../../../ui/navigation/testStage';
import { ErrorCard } from './ErrorCard';

setTexts('ru', {});

test('the error of a boiler can be reset until it is gone', async () => {
  const errorPaths = { code: 'state.error', codes: { 5: 'one' } };
  const { object, notices, sent } = openTestObject({ errorPaths }, { state: { status: 7, error: 5 } });
  await draw(
    <AppContext value={{ notices } as App}>
      <ErrorCard object={object} />
    </AppContext>,
  );
  await press('object.error.reset');
  expect(sent).toEqual([{ id: 5, command: 20, data: {} }]);
  await step(() => object.applySnapshot({ state: { error: 0 } }));
  expect(texts('[role=alert]')).toEqual([]);
});
