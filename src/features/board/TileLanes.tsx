import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { tileSpan } from '../../core/board/layout';
import type { TilePreset } from '../../core/catalog/widgets';
import type { CloudObject } from '../../core/objects/cloudObject';
import { gridMargin } from './cell';
import { toLanes } from './lanes';
import styles from './TileLanes.module.css';
import { cellHeight, useTileTextScale } from './tiles/look';
import { Tile } from './tiles/Tile';
import { useViewSize } from './useViewSize';

export interface CaptionedTile {
  object: CloudObject;
  preset: TilePreset;
  title: string;
  details: string;
  hint: string;
}

interface TileLanesProps {
  tiles: readonly CaptionedTile[];
  /** Called with the ids of the objects in view, from the top. */
  onSight: (ids: readonly number[]) => void;
}

const minColumnWidth = 191;

/** Tiles outside any workspace, each in its own size with a caption above. */
export default observer(function TileLanes({ tiles, onSight }: TileLanesProps) {
  const list = useRef<HTMLDivElement>(null);
  const listWidth = useViewSize(list).width - 2 * gridMargin;
  const columnCount = Math.max(2, Math.floor(listWidth / minColumnWidth));
  const rowHeight = cellHeight(useTileTextScale());
  const lanes = useMemo(() => toLanes(tiles, ({ preset }) => tileSpan(preset.size), columnCount), [tiles, columnCount]);

  useEffect(() => {
    const visibleElements = new Set<Element>();
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting } of entries)
          if (isIntersecting) visibleElements.add(target);
          else visibleElements.delete(target);
        const visibleLanes = lanes.filter((_, at) => visibleElements.has(list.current!.children[at]!));
        onSight([...new Set(visibleLanes.flatMap((lane) => lane.map(({ object }) => object.id)))]);
      },
      { root: list.current },
    );
    for (const lane of list.current!.children) observer.observe(lane);
    return () => observer.disconnect();
  }, [lanes, onSight]);

  return (
    <div ref={list} className={styles.lanes}>
      {lanes.map((lane, at) => (
        <div key={at} className={styles.lane}>
          {lane.map(({ object, preset, title, details, hint }) => {
            const { columns, rows } = tileSpan(preset.size);
            const width = (columns * listWidth) / columnCount;
            return (
              <figure
                key={`${object.id}.${preset.id}`}
                style={{ width }}
                data-testid={`gallery.preset.${object.id}.${preset.id}`}
              >
                <figcaption className={styles.caption} title={hint}>
                  <strong>{title}</strong>
                  <span>{details}</span>
                </figcaption>
                <Tile
                  object={object}
                  preset={preset}
                  columns={columns}
                  rows={rows}
                  width={width}
                  height={rows * rowHeight}
                  mode="demo"
                />
              </figure>
            );
          })}
        </div>
      ))}
    </div>
  );
});
