import { beforeAll, expect, test, vi } from 'vitest';
import catalogFile from '../../assets/schema/catalog.json?raw';
import { runCatalog } from '../core/catalog/catalog';
import { parseCatalog } from '../core/catalog/parseCatalog';
import { CloudObject } from '../core/objects/cloudObject';
import { loadTexts } from '../core/texts/translate';
import { memoryPlatform } from '../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../ui/navigation/testStage';
import type { Services } from '../ui/services';
import { askToDelete, askToDeleteSelected } from './askToDelete';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));
beforeAll(() => runCatalog(parseCatalog(catalogFile)));

const system = new CloudObject({ id: 5, type: 0x1001005, name: 'House' });
const [lamp, pump] = [6, 7].map(
  (id) => new CloudObject({ id, type: 0x1014001, name: `Relay ${id}`, connection: { port: 10 } }),
);

test('only the deletable objects of a selection are listed and deleted', async () => {
  const navigator = await drawNavigator();
  const removal = { deleteObjects: vi.fn(async () => ({})), deleteObject: vi.fn(async () => ({})) };
  const onResult = vi.fn();
  const services = { navigator, hub: { removal } } as unknown as Services;
  const startDeletion = (objects: CloudObject[]) =>
    step(() => void askToDeleteSelected(services, objects).then(onResult));

  await startDeletion([system]);
  expect(texts('[role=dialog] p').join()).toContain('cannot be deleted');
  await press('Close');
  expect(onResult).toHaveBeenLastCalledWith(false);

  const scrollIntoView = vi.spyOn(Element.prototype, 'scrollIntoView');
  removal.deleteObjects.mockRejectedValueOnce(new Error('Connection changed'));
  await startDeletion([lamp!, system, pump!]);
  expect(texts('p')[0]).toMatch(/^Relay 6\nRelay 7\n\n.+\n\n.+will stay/);
  await press('object.delete.confirm');
  expect(texts('[role=alert]')).toEqual(['Connection changed']);
  // The names can fill the screen.
  expect(scrollIntoView.mock.contexts.at(-1)).toBe(document.querySelector('[role=alert]'));
  await press('object.delete.confirm');
  expect(onResult).toHaveBeenLastCalledWith(true);
  expect(removal.deleteObjects.mock.calls).toEqual([[[lamp, pump]], [[lamp, pump]]]);

  const nameless = new CloudObject({ id: 8, type: 0x1014001, name: ' ', connection: { port: 10 } });
  await startDeletion([nameless, lamp!]);
  expect(texts('p')[0]).toMatch(/^Relay\nRelay 6\n\n\S/);
  await press('Cancel');

  await step(() => void askToDelete(services, system));
  await press('object.delete.confirm');
  expect(removal.deleteObject.mock.calls).toEqual([[system]]);
});
