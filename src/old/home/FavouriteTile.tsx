import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useEffectEvent, useId, useRef } from 'react';
import { Button } from 'react-aria-components/Button';
import { visitRecord } from '../../controls/old/showRecord';
import { isTapOnTile, useBackSide, useTaps } from '../../controls/turning';
import { readJsonPath } from '../../core/json/read';
import { deviceShortAddress } from '../../core/model/old/deviceAddress';
import { kindName, objectIcon } from '../../core/model/old/kinds';
import { DeviceRecord } from '../../core/model/old/records/devices';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { SystemRecord } from '../../core/model/old/records/systems';
import { codeColour, stateTextColour } from '../../core/model/old/stateColours';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { arrowKeys } from '../../ui/motion/arrows';
import { useHighlight } from '../../ui/motion/useHighlight';
import { useServices } from '../../ui/services';
import { readableOnDark } from '../../ui/theme/colours';
import { bodyOf } from './bodies';
import type { Favourites } from './favourites';
import styles from './FavouriteTile.module.css';
import { moveByArrowKey, type PressFavourite } from './useSwap';

interface FavouriteTileProps {
  holder: ObjectHolder;
  favourites: Favourites;
  /** Whether the tile takes a whole row. */
  isFullWidth?: boolean;
  /** Whether the board shows lines. */
  isLine: boolean;
  isNewest: boolean;
  /** The controller's name, if the object's own name isn't enough. */
  controller?: string;
  onPress: PressFavourite;
}

const turnTime = 500;

/** An object on the old cabinet's board. A tap opens it, a double tap turns the tile, a long press starts sorting. */
export const FavouriteTile = observer(function FavouriteTile(props: FavouriteTileProps) {
  const { holder, favourites, isFullWidth, isLine, isNewest, controller, onPress } = props;
  const services = useServices();
  const { sortMode } = favourites;
  const { record } = holder;
  const tileElement = useRef<HTMLElement>(null);
  const tileId = useId();
  const isTurned = favourites.isTurned(tileId);
  const hasBack = useBackSide(isTurned, turnTime);
  useHighlight(tileElement, isNewest, () => favourites.highlight([]));
  useTurnBackOffScreen(tileElement, isTurned, () => favourites.turnBack(tileId));
  const turnedAt = useRef(-turnTime);
  const turn = () => {
    // A double tap on a tile that is still turning has no effect.
    if (performance.now() - turnedAt.current < turnTime) return;
    turnedAt.current = performance.now();
    favourites.turn(tileId);
  };
  const { isTapped, tap } = useTaps({
    onTap: () => !favourites.isSorting && void visitRecord(services, record),
    onSecondTap: turn,
  });
  const openRecord = sortMode ? undefined : tap;
  const sticker = stickerIcons[record.shareStatus ?? 0];
  return (
    <article
      ref={tileElement}
      className={styles.tile}
      aria-label={record.name}
      data-whole={isFullWidth || undefined}
      data-newest={isNewest || undefined}
      data-held={sortMode?.draggedFavourite === holder || undefined}
      data-sorting={!!sortMode || undefined}
      data-favourite={holder.id}
      data-testid={`favourite.${holder.id}`}
      onPointerDown={(event) => onPress(holder, event)}
      onKeyDown={(event) => moveByArrowKey(favourites, holder, event)}
      aria-keyshortcuts={sortMode && arrowKeys}
      tabIndex={sortMode ? 0 : undefined}
    >
      <div
        className={styles.card}
        onClick={(event) => isTapOnTile(event) && openRecord?.()}
        data-tapped={isTapped || undefined}
        data-turning={hasBack || undefined}
        data-turned={isTurned || undefined}
      >
        <div className={styles.side} inert={!!sortMode || isTurned} data-testid="tile.face">
          <Front holder={holder} isLine={isLine} controller={controller} onOpen={openRecord} />
        </div>
        {hasBack && (
          <div className={styles.side} inert={!isTurned} data-testid="tile.back">
            <Back record={record} />
          </div>
        )}
      </div>
      {sortMode && (
        <Button
          className={styles.remove!}
          aria-label={`${translate('Delete')}: ${record.name}`}
          onPress={() => sortMode.remove(holder)}
          data-testid={`favourite.${holder.id}.remove`}
        >
          <Icon name="close" size={20} />
        </Button>
      )}
      {sticker && (
        <span className={styles.sticker}>
          <Icon name={`assets/icons/${sticker}.svg`} size={14} />
        </span>
      )}
    </article>
  );
});

/** The icons of objects from other users (2) and of shared ones (3). */
const stickerIcons: Readonly<Record<number, string>> = {
  2: 'stick_share_equp_down_vijet',
  3: 'stick_share_equp_up_vijet',
};

/** Turns the tile back once it has left the screen. */
function useTurnBackOffScreen(tileElement: RefObject<HTMLElement | null>, isTurned: boolean, turnBack: () => void) {
  const turnTileBack = useEffectEvent(turnBack);
  useEffect(() => {
    if (!isTurned) return;
    const watch = new IntersectionObserver(([seen]) => !seen!.isIntersecting && turnTileBack());
    watch.observe(tileElement.current!);
    return () => watch.disconnect();
  }, [isTurned, tileElement]);
}

interface FrontProps extends Pick<FavouriteTileProps, 'holder' | 'isLine' | 'controller'> {
  onOpen?: () => void;
}

const Front = observer(function Front({ holder, isLine, controller, onOpen }: FrontProps) {
  const { record } = holder;
  const { View, height } = bodyOf(record);
  const powerQuality = readJsonPath(['state', 'power', 'quality'], record.json, 'integer') ?? 0;
  return (
    <>
      <header className={styles.header}>
        <h2 className={styles.name}>
          {onOpen ? (
            <button type="button" onClick={onOpen}>
              {record.name}
            </button>
          ) : (
            record.name
          )}
        </h2>
        <Icon name={objectIcon(record) ?? ''} size={15} />
      </header>
      <State record={record} />
      <div
        className={styles.body}
        style={{ '--height': `${height}px` }}
        // Holding a button doesn't start sort mode.
        onPointerDown={(event) => isTapOnTile(event) || event.stopPropagation()}
      >
        {View && <View holder={holder} />}
      </div>
      <footer className={styles.footer} data-whole={!!controller || undefined}>
        <span>{captionOf(record, isLine, controller)}</span>
        {record instanceof DeviceRecord && powerQuality >= 1 && powerQuality <= 4 && (
          <Icon name={`assets/icons/pwr${powerQuality - 1}.svg`} size={20} />
        )}
      </footer>
    </>
  );
});

const Back = observer(function Back({ record }: { record: ObjectRecord }) {
  return (
    <>
      <header className={styles.header}>
        <h2 className={styles.name}>{record.name}</h2>
      </header>
      <State record={record} />
      <p className={styles.kind}>{!(record instanceof SystemRecord) && kindName(record)}</p>
      <footer className={styles.footer}>
        <span>{identOf(record)}</span>
      </footer>
    </>
  );
});

/** The state's name and, at the tile's edge, a marker in its colour: on light pages, the name itself is black. */
const State = observer(function State({ record }: { record: ObjectRecord }) {
  const { isDark } = useApp().theme;
  const colour = stateTextColour(record, isDark);
  const hasColour = colour !== codeColour(undefined, isDark);
  return (
    <>
      {hasColour && <span className={styles.marker} style={{ background: colour }} />}
      <p className={styles.state} style={{ color: isDark ? readableOnDark(colour) : undefined }}>
        {record.stateName}
      </p>
    </>
  );
});

/** The caption that tells objects of the same name apart. */
function captionOf(record: ObjectRecord, isLine: boolean, controller?: string): string | undefined {
  if (record instanceof SystemRecord) return isLine ? undefined : record.ident;
  if (record instanceof DeviceRecord) return [deviceShortAddress(record), controller].filter(Boolean).join(' · ');
  return controller || record.systemName || record.systemIdent;
}

function identOf(record: ObjectRecord): string | undefined {
  if (record instanceof SystemRecord) return record.ident;
  return (record instanceof DeviceRecord && record.ident) || record.systemIdent;
}
