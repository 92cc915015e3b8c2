import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { IndicatorChips } from '../../../src/controls/Indicators';
import { objectIndicators } from '../../../src/controls/indicators';
import { PowerSwitch } from '../../../src/controls/PowerSwitch';
import { SetpointStepper } from '../../../src/controls/stepping/SetpointStepper';
import { useStepping } from '../../../src/controls/stepping/useStepping';
import { readBoardLayout, tileSpan } from '../../../src/core/board/layout';
import { presetsFor, tilePreset } from '../../../src/core/board/presets';
import { availableModes, modeControlOf } from '../../../src/core/catalog/binding/modes';
import { bindSetpoint } from '../../../src/core/catalog/binding/setpoint';
import { currentCatalog } from '../../../src/core/catalog/catalog';
import { previewCases } from '../../../src/core/catalog/samples/previewCases';
import type { JsonMap } from '../../../src/core/json/json';
import type { CloudObject } from '../../../src/core/objects/cloudObject';
import { cellHeight } from '../../../src/features/board/tiles/look';
import { ModePicker } from '../../../src/features/board/tiles/ModePicker';
import type { TileMode } from '../../../src/features/board/tiles/tile';
import { Tile } from '../../../src/features/board/tiles/Tile';
import { useApp } from '../../../src/ui/appContext';
import { SampleHome } from '../sampleHome';
import { TileStage } from '../TileStage';

const query = new URLSearchParams(location.search);
const textScale = Number(query.get('phoneScale') ?? 1);
const columns = Number(query.get('columns') ?? 2);
const mode = (query.get('mode') ?? 'live') as TileMode;
const width = innerWidth - 8;

function Surroundings({ children }: { children: ReactNode }) {
  const { notices } = useApp();
  return (
    <TileStage notices={notices} isDark={query.has('dark')} textScale={textScale}>
      {children}
    </TileStage>
  );
}

interface PlacedTile {
  object: CloudObject;
  preset: number;
}

/** Tiles as the dashboard lays them out, on a phone's width. */
const Grid = observer(function Grid({ tiles }: { tiles: readonly PlacedTile[] }) {
  const records = tiles.map(({ object, preset }, id) => {
    const { size } = tilePreset(object.type, preset)!;
    const none = undefined;
    return { id, workspaceId: 1, objectId: object.id, object, size, preset, row: none, column: none };
  });
  const layout = readBoardLayout(records);
  const cell = { width: width / columns, height: (cellHeight(textScale) * 2) / columns };
  const rows = Math.max(...Array.from(layout.values(), (place) => place.row + place.rows));
  return (
    <div style={{ position: 'relative', height: rows * cell.height, marginBottom: 24 }}>
      {records.map(({ id, object, preset, size }) => {
        const place = layout.get(id)!;
        const tile = { width: place.columns * cell.width, height: place.rows * cell.height };
        return (
          <div
            key={id}
            style={{ position: 'absolute', left: 4 + place.column * cell.width, top: place.row * cell.height }}
          >
            <Tile
              object={object}
              preset={tilePreset(object.type, preset, size)}
              {...tileSpan(size)}
              {...tile}
              mode={mode}
              id={id}
            />
          </div>
        );
      })}
    </div>
  );
});

/** Every preset of a type: ?piece=tiles.Presets&type=0x100C001&case=offline; "&alarm" sets off an alarm. */
export function Presets() {
  const { notices } = useApp();
  const [tiles] = useState(() => {
    const home = new SampleHome(notices);
    const types = (query.get('type') ?? '0x100C001').split(',').map(Number);
    return types.flatMap((type) => {
      const found = previewCases(type).find(({ id }) => id === (query.get('case') ?? 'normal'));
      // Members that the case lacks must not have sample values.
      const none = { state: null, dashboard: null, network: null, settings: null };
      const alarm = query.has('alarm') && { dashboard: { is_alarm: true } };
      const object = home.open(type, { ...none, ...found?.sample, ...alarm });
      return presetsFor(object).map(({ id }) => ({ object, preset: id }));
    });
  });
  return (
    <Surroundings>
      <Grid tiles={tiles} />
    </Surroundings>
  );
}

/** Every state of a type, on its first preset: ?piece=tiles.Cases&type=0x100C001&group=family */
export function Cases() {
  const { notices } = useApp();
  const [tiles] = useState(() => {
    const home = new SampleHome(notices);
    const type = Number(query.get('type') ?? '0x100C001');
    const preset = Number(query.get('preset') ?? currentCatalog().widgetOf(type)!.presets[0]!.id);
    const cases = previewCases(type).filter(({ group }) => group === (query.get('group') ?? group));
    return cases.map(({ sample }, at) => ({ object: home.open(type, { ...sample, id: at + 1 }), preset }));
  });
  return (
    <Surroundings>
      <Grid tiles={tiles} />
    </Surroundings>
  );
}

/** A dashboard with sensors, relays, a camera and programmes, some of them in trouble. */
export function Board() {
  const { notices } = useApp();
  const [tiles] = useState(() => {
    const home = new SampleHome(notices);
    const system = home.open(0x1001001, { id: 1, system_id: 1, name: 'Дом' });
    const objects = boardObjects.map(([type, name, status = undefined, more = {}], at) => {
      const state: JsonMap = status === undefined ? {} : { state: { status, value: 22.4, ...more } };
      return home.open(type, { id: 100 + at, system_id: 1, name, ...state });
    });
    for (const object of objects) object.relatedObjects = [system, ...objects];
    return objects.flatMap((object) => {
      const [preset] = currentCatalog().widgetOf(object.type)?.presets ?? [];
      return preset ? [{ object, preset: preset.id }] : [];
    });
  });
  return (
    <Surroundings>
      <Grid tiles={tiles} />
    </Surroundings>
  );
}

const boardObjects: [type: number, name: string, status?: number, more?: { value?: number }][] = [
  [0x100c001, 'Гостиная'],
  [0x100c001, 'Детская на втором этаже', 8, { value: 31.2 }],
  [0x100d001, 'Влажность в погребе'],
  [0x1014001, 'Насос'],
  [0x1014001, 'Уличный свет', 6],
  [0x1005001, 'Входная дверь'],
  [0x1003001, 'Протечка', 8],
  [0x1020001, 'Камера у ворот'],
  [0x2002001, 'Охрана'],
  [0x2004001, 'Реакция на протечку'],
  [0x1006001, 'Дым', 0],
];

/** Controls that tiles, lists and pages share. */
export const Shared = observer(function Shared() {
  const { notices } = useApp();
  const [{ circuit, relays, system }] = useState(() => {
    const home = new SampleHome(notices);
    const states: JsonMap[] = [{}, { state: { status: 6 } }, { blocked: true }];
    const relays = states.map((more) => home.open(0x1014001, more));
    return { circuit: home.open(0x200a001), relays, system: home.open(0x1001006) };
  });
  const control = modeControlOf(circuit);
  return (
    <Surroundings>
      <div style={{ display: 'grid', gap: 24, padding: 16 }}>
        <Setpoint object={circuit} />
        {control && <ModePicker object={circuit} options={availableModes(circuit, control)} id="mode" />}
        <div style={{ display: 'flex', gap: 16 }}>
          {relays.map((relay, at) => (
            <PowerSwitch key={at} object={relay} />
          ))}
          <PowerSwitch object={relays[0]!} size={36} />
        </div>
        {[system, circuit].map((object) => (
          <IndicatorChips key={object.id} indicators={objectIndicators(object, 'page')} />
        ))}
      </div>
    </Surroundings>
  );
});

const Setpoint = observer(function Setpoint({ object }: { object: CloudObject }) {
  const binding = bindSetpoint(object)!;
  const stepping = useStepping(binding, { range: binding.control, step: 'account', pause: 700 });
  return (
    <>
      <SetpointStepper stepping={stepping} />
      <SetpointStepper stepping={stepping} look="compact" />
    </>
  );
});
