import type { ReactNode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import type { App } from '../../../../core/app';
import { openTestObject } from '../../../../core/catalog/binding/testObject';
import { parseCloudJson } from '../../../../core/json/order';
import { CloudObject } from '../../../../core/objects/cloudObject';
import { setTexts } from '../../../../core/texts/translate';
import { AppContext } from '../../../../ui/appContext';
import { draw, press, texts } from '../../../../ui/navigation/testStage';
import { type ObjectTab, objectTabs } from '../../tabs';
import Settings from '../settings';

beforeEach(() => setTexts('en', {}));

const drawn = (object: CloudObject, tab: ObjectTab | undefined): Promise<void> => {
  object.areSettingsLoaded = true;
  const inApp = (view: ReactNode) => <AppContext value={{} as App}>{view}</AppContext>;
  return draw(inApp(<Settings object={object} tab={tab!} />));
};

test('a device of an unknown type shows its raw settings, read-only', async () => {
  openTestObject();
  const ports = parseCloudJson('{ "8": "on", "5": "off" }');
  const settings = { a: 1, b: { c: { d: true }, list: [1, 2], none: [] }, empty: {}, ports };
  const object = new CloudObject({ id: 3, type: 0x1ff0001, settings });
  await drawn(object, objectTabs(object)[0]);
  const { textContent } = document.body;
  for (const text of ['type 33488897 (0x1ff0001)', 'a1', 'c.dtrue', 'list1, 2', 'none[]', '8on5off'])
    expect(textContent).toContain(text);
  expect(document.querySelector('button, input')).toBeNull();
});

test('a tab offers only the views that have contents, and shows one of them', async () => {
  const section = (id: string, more = {}) => ({
    id,
    caption: id,
    groups: [[{ id, kind: 'readout', path: id, caption: id, ...more }]],
  });
  const view = (id: string, ...sections: string[]) => ({ id, caption: id, sections });
  const { object } = openTestObject({
    settings: [section('x'), section('y'), section('z', { visibleWhen: 'gone' })],
    sectionTabs: [
      {
        id: 'all',
        caption: 'all',
        sections: ['x', 'y', 'z'],
        views: [view('first', 'x'), view('two', 'y', 'x'), view('no', 'z')],
      },
    ],
  });
  await drawn(
    object,
    objectTabs(object).find(({ id }) => id === 'all'),
  );
  expect(texts('[role="radio"]')).toEqual(['first', 'two']);
  // Once the code of the rows has loaded.
  await expect.poll(() => texts('h2')).toEqual(['x']);
  await press('object.settings.view.two');
  expect(texts('h2')).toEqual(['y', 'x']);
});
