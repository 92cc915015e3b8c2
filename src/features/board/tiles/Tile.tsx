import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useCallback, useId } from 'react';
import { Button } from 'react-aria-components/Button';
import { objectIndicators } from '../../../controls/indicators';
import { IndicatorIcons } from '../../../controls/Indicators';
import { prepareObjectPage, showObject } from '../../../controls/showObject';
import { isTapOnTile, useBackSide, useTaps } from '../../../controls/turning';
import { currentCatalog } from '../../../core/catalog/catalog';
import type { TilePreset } from '../../../core/catalog/widgets';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import { useDashboard } from '../useDashboard';
import { ChartedFace } from './ChartedFace';
import { faceOf } from './faces';
import { cellHeight, controlScale, tileColours, useTileTextScale } from './look';
import { computedValue, type Face, TileContext, type TileFrame, type TileMode, type TileView } from './tile';
import styles from './Tile.module.css';
import { TileBack } from './TileBack';
import { systemOf, TileHeader } from './TileHeader';

export interface TileProps {
  object: CloudObject;
  /** Without a preset, the tile says that it can't be shown. */
  preset: TilePreset | undefined;
  /** In cells of the grid. */
  columns: number;
  rows: number;
  /** In pixels of the screen. The face is laid out for a board with two columns, then scaled. */
  width: number;
  height: number;
  mode?: TileMode;
  /** The tile's id on the board. */
  id?: number;
  /** Called by the remove button of edit mode. */
  onRemove?: () => void;
}

/** An object on the dashboard. A tap opens its page, a double tap turns the tile over. */
export const Tile = observer(function Tile(props: TileProps) {
  const { object, preset, columns, rows, width, height, mode = 'live', id, onRemove } = props;
  const { theme } = useApp();
  const textScale = useTileTextScale();
  const scale = height / (rows * cellHeight(textScale));
  const isInert = mode === 'editing' || mode === 'preview';
  const { isTapped, isTurned, hasBack, tap, turnBack } = useTurning(object, mode);
  // Most updates concern only the face, and needn't redraw the tile.
  const { type, name, isSyncing, isStale } = computedValue(() => frameData(object, isInert));
  const widget = currentCatalog().widgetOf(type);
  const face = widget && faceOf(widget.kind, preset?.id);
  const { isDark } = theme;
  const colours = computedValue(() => tileColours(object, isDark, face?.isPlain, preset?.id));
  const syncing = isSyncing ? catalogText('app.systemSyncing') : undefined;
  const hint = isStale ? translate('Offline last data hint') : syncing;

  const tile: TileFrame = {
    object,
    columns,
    rows,
    // Without the frame's border and margin.
    width: width / scale - 10,
    height: height / scale - 14,
    mode,
    isCramped: (textScale * 374) / (width / scale - 8) > 1.3,
    commandId: `dashboard.command.${object.id}.${preset?.id ?? 0}`,
    onTap: isInert ? undefined : tap,
  };
  const style = {
    width,
    height,
    '--scale': scale,
    '--tile-scale': textScale,
    '--text-scale': controlScale(textScale),
    ...colours,
  };
  return (
    <TileContext value={tile}>
      <article
        className={styles.tile}
        style={style}
        aria-label={name}
        aria-description={hint}
        title={hint}
        data-stale={isStale || undefined}
      >
        <div
          className={styles.card}
          onClick={(event) => isTapOnTile(event) && tile.onTap?.()}
          data-tapped={isTapped || undefined}
          data-live={!!tile.onTap || undefined}
          data-turning={hasBack || undefined}
          data-turned={isTurned || undefined}
        >
          <Side isInert={isInert || isTurned} id="tile.face">
            {preset && widget && face ? (
              <Front tile={{ ...tile, preset, widget }} face={face} />
            ) : (
              <>
                <TileHeader />
                <p className={styles.unsupported}>{catalogText('app.widgetNotSupported')}</p>
              </>
            )}
          </Side>
          {hasBack && (
            <Side isInert={!isTurned} id="tile.back">
              <TileBack isTurned={isTurned} turnBack={turnBack} />
            </Side>
          )}
        </div>
        {mode === 'editing' && (
          <Button
            className={styles.remove!}
            onPress={onRemove}
            aria-label={translate('Delete')}
            data-testid={`dashboard.tile.${id}.remove`}
          >
            <Icon name="close" size={14} />
          </Button>
        )}
      </article>
    </TileContext>
  );
});

/** The data of an object that its tile shows outside the face. */
function frameData(object: CloudObject, isInert: boolean) {
  const system = systemOf(object);
  return {
    type: object.type,
    name: object.name,
    isSyncing: !isInert && (system ?? object).isSystemSyncing,
    isStale: !!system?.isSystemOffline,
  };
}

/** The front or the back. */
function Side({ isInert, id, children }: { isInert: boolean; id: string; children: ReactNode }) {
  return (
    <div className={styles.half} inert={isInert}>
      <div className={styles.side} data-testid={id}>
        {children}
      </div>
    </div>
  );
}

/** The header and the face. The smallest tiles have their indicators in a corner, not in the header. */
const Front = observer(function Front({ tile, face }: { tile: TileView; face: Face }) {
  const { object, preset, columns, rows, width, mode } = tile;
  const isKnown = mode !== 'recalled';
  const hasChart = isKnown && preset.sparkline && computedValue(() => face.hasChart?.(preset.id, object) ?? true);
  const isSmallest = columns === 1 && rows === 1;
  // Edit mode hides them, but keeps their space.
  const indicators = computedValue(() => (isKnown && isSmallest ? objectIndicators(object, 'tile') : []));
  const modeIcons = computedValue(() => (isKnown ? face.modeIcons?.(preset.id, object) : undefined));
  const iconScale = controlScale(useTileTextScale());
  // In the lower right corner, above the status strip if there is one.
  const hasStrip = preset.sparkline?.kind === 'status';
  const hasCorner = indicators.length > 0;
  const cornerSpace = hasCorner ? spaceForCorner(indicators.length, iconScale, hasStrip, width) : undefined;
  return (
    <>
      <TileHeader isSmall={face.isSmall?.(preset.id)} modeIcons={modeIcons} />
      <div className={styles.body} style={cornerSpace} data-testid="tile.body">
        {hasChart ? <ChartedFace tile={tile} View={face.View} /> : isKnown && <face.View {...tile} />}
      </div>
      {hasCorner && mode !== 'editing' && (
        <div className={styles.corner} data-strip={hasStrip || undefined}>
          <IndicatorIcons indicators={indicators} id={`dashboard.tile.${object.id}.indicator`} />
        </div>
      )}
    </>
  );
});

/** The space that the face leaves for icons in the corner: beside its last line, or below that in narrow tiles. */
function spaceForCorner(iconCount: number, iconScale: number, hasStrip: boolean, tileWidth: number): CSSProperties {
  const width = (24 * iconCount - 4) * iconScale + 16;
  return hasStrip || tileWidth / 2 >= width ? { '--beside': `${width}px` } : { paddingBottom: 20 * iconScale + 12 };
}

const turnTime = 400;

/** Opens the object's page on a tap, and turns the tile over on a double tap. */
function useTurning(object: CloudObject, mode: TileMode) {
  const navigator = useNavigator();
  const { turnedTile } = useDashboard();
  const tileKey = useId();
  const isTurned = computedValue(() => turnedTile.current === tileKey);
  const hasBack = useBackSide(isTurned, turnTime);
  const opensPage = mode === 'live' || mode === 'recalled';
  const { isTapped, tap } = useTaps({
    onTap: () => opensPage && void showObject(navigator, object),
    onSecondTap: () => mode !== 'recalled' && turnedTile.turn(tileKey),
  });
  const tapTile = () => {
    tap();
    if (!isTapped && opensPage) prepareObjectPage();
  };
  const turnBack = useCallback(() => turnedTile.turnBack(tileKey), [turnedTile, tileKey]);
  return { isTapped, isTurned, hasBack, tap: tapTile, turnBack };
}
