import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { askForObjects } from '../../controls/picker/pickObject';
import { showFailure } from '../../controls/showFailure';
import { listColumns, tileSpan } from '../../core/board/layout';
import { presetsFor } from '../../core/board/presets';
import type { TilePreset } from '../../core/catalog/widgets';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './addTile.module.css';
import { cellOf } from './cell';
import { useTileTextScale } from './tiles/look';
import { Tile } from './tiles/Tile';
import { useDashboard } from './useDashboard';

/** Asks for an object and a preset, and adds a tile with them. */
export async function addTile(navigator: AppNavigator): Promise<void> {
  await decide(navigator, async (ask) => {
    const [object] = await askForObjects(ask, { title: translate('Choose') });
    await ask<void>({
      id: String(object!.id),
      title: object!.name,
      content: (step) => <Presets object={object!} onAdd={step.answer} />,
    });
  });
}

const Presets = observer(function Presets({ object, onAdd }: { object: CloudObject; onAdd: () => void }) {
  const { notices } = useApp();
  const { objects } = useHub();
  const dashboard = useDashboard();
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure, translate('Add widget')));
  // Lists load only part of an object's data, but presets and previews need all of it.
  useHolder(() => ({ open: () => objects.openObject(object), close: () => objects.closeObject(object) }));

  const add = async (preset: TilePreset) => {
    // Another phone may have deleted the last workspace meanwhile.
    if (dashboard.workspace) await run(() => dashboard.addTile(object, preset), onAdd);
    else notices.show({ title: translate('Desktop'), tone: 'error' });
  };
  const presets = presetsFor(object);
  return (
    <WideStep>
      <div className={styles.progress}>
        <ProgressLine isBusy={isBusy} />
      </div>
      <div className={styles.presets}>
        {presets.map((preset) => (
          <Preset key={preset.id} object={object} preset={preset} isBusy={isBusy} onPress={() => void add(preset)} />
        ))}
        {presets.length === 0 && <p className={styles.none}>{translate('No available widget presets')}</p>}
      </div>
    </WideStep>
  );
});

interface PresetProps {
  object: CloudObject;
  preset: TilePreset;
  isBusy: boolean;
  onPress: () => void;
}

/** Previews don't grow beyond this screen width. */
const maxPreviewWidth = 600;

/** A preview of the tile, with its size below. */
const Preset = observer(function Preset({ object, preset, isBusy, onPress }: PresetProps) {
  const { screen } = useApp().platform;
  const { columns, rows } = tileSpan(preset.size);
  const cell = cellOf(Math.min(screen.width - 32, maxPreviewWidth), Math.max(columns, listColumns), useTileTextScale());
  const title = `${columns}×${rows} · ${preset.id}`;
  const subtitle = `${translate('Cells')}: ${columns * rows}`;
  return (
    <div className={styles.preset}>
      <Tile
        object={object}
        preset={preset}
        columns={columns}
        rows={rows}
        width={columns * cell.width}
        height={rows * cell.height}
        mode="preview"
      />
      <p className={styles.size}>
        {title}
        <small>{subtitle}</small>
      </p>
      <Button
        className={styles.choose!}
        aria-label={`${title}, ${subtitle}`}
        isDisabled={isBusy}
        onPress={onPress}
        data-testid={`widget_preset.${preset.id}`}
      />
    </div>
  );
});
