/*
 * Draws the tile gallery with the real catalog in each language and checks three things: that
 * every type belongs to an example, that every preset of the examples has a tile, and that no tile
 * is left without a status or with a wrong text. The catalog and the texts are global, so they are
 * set before the page is drawn.
 */
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import catalogFile from '../../../assets/schema/catalog.json?raw';
import english from '../../../assets/translations/en-US.json';
import russian from '../../../assets/translations/ru-RU.json';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { TurnedTile } from '../../core/board/turnedTile';
import { typeRules } from '../../core/catalog/binding/typeRules';
import { runCatalog } from '../../core/catalog/catalog';
import { parseCatalog } from '../../core/catalog/parseCatalog';
import type { Hub } from '../../core/hub';
import { OperationLog } from '../../core/log/operationLog';
import { Notices } from '../../core/notices';
import { type ObjectServices, ObjectStore } from '../../core/objects/objectStore';
import { catalogText } from '../../core/texts/catalogTexts';
import { setTexts } from '../../core/texts/translate';
import { AppContext, HubContext } from '../../ui/appContext';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorContext } from '../../ui/navigation/page';
import { draw } from '../../ui/navigation/testStage';
import { ownBrand } from '../../ui/theme/brands';
import { tileExamples } from './tileExamples';
import TileGalleryPage from './TileGalleryPage';

/**
 * The app and the hub are partial objects cast to their full types, so the compiler won't notice
 * if the page starts to need another member. It has to be added here.
 */
async function open() {
  const notices = new Notices();
  const app = {
    notices,
    access: { cabinet: 'new', epoch: 0 },
    theme: { isDark: false, brand: ownBrand },
    settings: { current: { fixedTileScale: false } },
    platform: { address: { initialAddress: '/' }, screen: { width: 400, height: 800, textScale: 1 } },
    foreground: new Foreground({ isActive: true }),
  } as unknown as App;
  const services = { access: app.access, operations: new OperationLog(), notices, rules: typeRules };
  const objects = new ObjectStore(services as ObjectServices);
  const hub = { objects, dashboard: { turnedTile: new TurnedTile() }, userSettings: { setpointStep: 0.5 } };
  await draw(
    <AppContext value={app}>
      <HubContext value={hub as unknown as Hub}>
        <NavigatorContext value={{} as AppNavigator}>
          <TileGalleryPage />
        </NavigatorContext>
      </HubContext>
    </AppContext>,
  );
  // A loaded module can start further imports when it is drawn, so one wait isn't enough. Waiting
  // within act lets React finish the updates that follow.
  for (let i = 0; i < 4; i++) await act(() => vi.dynamicImportSettled());
}

/** All texts, tooltips and labels within an element. */
function wordsOf(element: Element): string[] {
  // Takes only the direct text nodes of each element, so that a text isn't repeated for its
  // ancestors and neighbouring texts aren't joined into one string.
  const parts = [element, ...element.querySelectorAll('*')];
  return parts.flatMap((part) => [
    part.getAttribute('aria-label') ?? '',
    part.getAttribute('title') ?? '',
    ...Array.from(part.childNodes, (node) => (node.nodeType === Node.TEXT_NODE ? node.textContent! : '')),
  ]);
}

// A text key that was left untranslated, such as "overview.power".
const key = /\b[a-z]\w*(\.[a-z]\w*)+\b/i;

test.each([
  ['ru', russian],
  ['en', english],
] as const)('the tiles of every type are drawn, with all their texts in "%s"', async (language, texts) => {
  const catalog = parseCatalog(catalogFile);
  runCatalog(catalog);
  setTexts(language, texts);
  await open();
  const examples = tileExamples(catalog);
  // A type without a widget gets no example, so it fails here.
  expect(new Set(examples.flatMap(({ types }) => types))).toEqual(new Set(catalog.types.keys()));
  // Hidden presets are expected too. Both lists are sorted before comparison, so the order on the
  // page is free, but a missing, extra or repeated tile fails.
  const wanted = examples.flatMap(({ type, widget }) =>
    [...widget.presets, ...widget.hiddenPresets].map(({ id }) => `gallery.preset.${type}.${id}`),
  );
  const tiles = [...document.querySelectorAll<HTMLElement>('figure')];
  expect(tiles.map(({ dataset }) => dataset.testid).toSorted()).toEqual(wanted.toSorted());

  const unsupported = catalogText('app.widgetNotSupported');
  // Collects the faults of all tiles, so that one failure names each of them with its wrong texts.
  const faults = tiles.flatMap((tile) => {
    // The text for unsupported widgets has to match as a whole, while a key is found anywhere in a
    // text. A number such as 21.5 doesn't match, since each part must begin with a letter.
    const wrong = wordsOf(tile).filter((text) => text === unsupported || key.test(text));
    // An empty status counts as not drawn, the same as a missing one.
    const isDrawn = tile.querySelector('[data-testid="tile.status"]')?.textContent;
    return wrong.length || !isDrawn ? [[tile.dataset.testid, ...wrong]] : [];
  });
  expect(faults).toEqual([]);
});
