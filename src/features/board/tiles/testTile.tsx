import { act, Profiler } from 'react';
import { vi } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { TileStage } from '../../../../tests/showcase/TileStage';
import { tilePreset } from '../../../core/board/presets';
import type { JsonMap } from '../../../core/json/json';
import { setJsonAtPath } from '../../../core/json/write';
import { Notices } from '../../../core/notices';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { AppNavigator } from '../../../ui/navigation/navigator';
import { NavigatorContext } from '../../../ui/navigation/page';
import { draw } from '../../../ui/navigation/testStage';
import { Tile } from './Tile';

/** Draws the tile of a sample object, with some of its values replaced. */
export async function showTile(type: number, preset: number, values: JsonMap = {}, onRender = () => {}) {
  const notices = new Notices();
  const home = new SampleHome(notices);
  const object: CloudObject = home.open(type, { id: 5 });
  for (const [path, value] of Object.entries(values)) setJsonAtPath(object.ownJson, path.split('.'), value);
  await draw(
    <TileStage notices={notices}>
      <NavigatorContext value={new AppNavigator()}>
        <Profiler id="tile" onRender={onRender}>
          <Tile object={object} preset={tilePreset(type, preset)} columns={2} rows={1} width={392} height={124} />
        </Profiler>
      </NavigatorContext>
    </TileStage>,
  );
  await whenDrawn();
  return { home, object, notices };
}

/** Waits until faces and menus are loaded, then their icons. */
export async function whenDrawn() {
  for (let i = 0; i < 2; i++) await act(() => vi.dynamicImportSettled());
}
