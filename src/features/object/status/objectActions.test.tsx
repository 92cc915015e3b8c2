import { expect, test } from 'vitest';
import type { App } from '../../../core/app';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import type { JsonMap } from '../../../core/json/json';
import { setTexts } from '../../../core/texts/translate';
import { AppContext } from '../../../ui/appContext';
import { draw, press, step, texts } from '../../../ui/navigation/testStage';
import { ObjectActions } from './ObjectActions';

setTexts('ru', {});

async function show(config: JsonMap, json: JsonMap = {}) {
  const home = openTestObject(config, json);
  await draw(
    <AppContext value={{ notices: home.notices } as App}>
      <ObjectActions object={home.object} />
    </AppContext>,
  );
  return home;
}

test('a reaction can be ended while it lasts; an invalid catalog entry breaks nothing', async () => {
  const reset = { command: 40, when: { path: 'state.reaction', equals: 1 } };
  const { object, sent } = await show({ reset }, { state: { status: 8, reaction: 1 } });
  await press('object.reaction.reset');
  expect(sent).toEqual([{ id: 5, command: 40, data: {} }]);
  await step(() => object.applySnapshot({ state: { status: 7, reaction: 0 } }));
  expect(texts('button')).toEqual([]);
  const broken: JsonMap[] = [{ reset: 'x' }, { reset: { command: 'x', when: {} } }, { reset: { command: 40 } }];
  for (const config of broken) await show(config);
  expect(texts('button')).toEqual([]);
});
