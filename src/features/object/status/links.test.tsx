import { expect, test } from 'vitest';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { parseCloudJson } from '../../../core/json/order';
import { setTexts } from '../../../core/texts/translate';
import { drawNavigator, step, texts } from '../../../ui/navigation/testStage';
import { ProgramLinks } from './Links';

setTexts('en', {});

test('the programmes that control an object are listed in the order of the cloud', async () => {
  const { object } = openTestObject({}, { links: parseCloudJson('{ "9": {}, "5": {} }') });
  const navigator = await drawNavigator();
  await step(() => void navigator.push(ProgramLinks, { object }));
  expect(texts('button')).toEqual(['#9', '#5']);
});
