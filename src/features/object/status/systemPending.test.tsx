import { expect, test } from 'vitest';
import catalogFile from '../../../../assets/schema/catalog.json?raw';
import { runCatalog } from '../../../core/catalog/catalog';
import { parseCatalog } from '../../../core/catalog/parseCatalog';
import { CloudObject } from '../../../core/objects/cloudObject';
import { setTexts } from '../../../core/texts/translate';
import { draw, texts } from '../../../ui/navigation/testStage';
import { SystemPending } from './SystemPending';

const sending = 'It is sending its data. This usually takes a couple of minutes.';

test.each([
  ['the first model', 0x1001001, 3, [sending]],
  ['the first model that needs an update', 0x1001001, 21, ['Update it to start working with it.']],
  ['a later model that needs an update, which has an `UpdateCard`', 0x1001006, 21, []],
  ['a later model that is being updated', 0x1001006, 21, [sending], 'updating'],
  ['a later model at work', 0x1001006, 3, []],
])('the page of %s tells whether it can be used yet', async (_, type, status, about, name = 'updateRequired') => {
  setTexts('en', {});
  runCatalog(parseCatalog(catalogFile.replaceAll('updateRequired', name)));
  await draw(<SystemPending object={new CloudObject({ id: 1, type, state: { status } })} />);
  expect(texts('[data-testid="system.pending"] p')).toEqual(about);
});
