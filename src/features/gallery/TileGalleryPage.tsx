import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { IconStyle } from '../../controls/modes/ModeIcon';
import { tileSpan } from '../../core/board/layout';
import { bind } from '../../core/bound';
import { currentCatalog } from '../../core/catalog/catalog';
import { typeName } from '../../core/catalog/typeFacts';
import { typeKey } from '../../core/model/typeCode';
import { catalogText } from '../../core/texts/catalogTexts';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Segments } from '../../ui/choices/Segments';
import { TitleBar } from '../../ui/frames/TitleBar';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { OwnLook } from './OwnLook';
import { SampleControls } from './SampleControls';
import { type IconStyleName, TileGallery } from './tileGallery';
import styles from './tileGallery.module.css';

const TileLanes = lazy(() => import('../board/TileLanes'));

/** For developers: every preset of every tile, on sample objects without a cloud. */
export default observer(function TileGalleryPage() {
  const { platform, theme } = useApp();
  const { objects } = useHub();
  const gallery = useHolder(
    () => new TileGallery(objects, new URLSearchParams(platform.address.initialAddress.split('?', 2)[1])),
  );
  const { hasPanel, iconStyle, isDark = theme.isDark, textScale = platform.screen.textScale } = gallery;
  const tiles = useMemo(() => captionedTiles(gallery), [gallery]);
  const onSight = useCallback((ids: readonly number[]) => gallery.setVisibleTypes(ids), [gallery]);
  return (
    <OwnLook isDark={isDark} textScale={textScale} fixedTileScale={gallery.fixedTileScale}>
      <IconStyle value={iconStyle}>
        <PageFrame
          isWide
          bar={
            <TitleBar
              title="Каталог виджетов"
              action={
                <Button
                  kind="round"
                  icon={hasPanel ? 'close' : 'qci-sliders'}
                  label="Состояния виджетов"
                  onPress={() => gallery.togglePanel()}
                  id="gallery.controls"
                />
              }
            />
          }
        >
          <div className={styles.halves}>
            {hasPanel && <Panel gallery={gallery} />}
            <TileLanes tiles={tiles} onSight={onSight} />
          </div>
        </PageFrame>
      </IconStyle>
    </OwnLook>
  );
});

function captionedTiles({ examples, objects }: TileGallery) {
  const catalog = currentCatalog();
  return examples.flatMap(({ type, types, widget: { presets, hiddenPresets } }) => {
    const title = catalog.view(type, typeName);
    const hint = types.map((other) => `${catalog.view(other, typeName)} · ${typeKey(other)}`).join('\n');
    const otherTypes = types.length > 1 ? ` · ещё ${types.length - 1}` : '';
    return [...presets, ...hiddenPresets].map((preset) => {
      const { columns, rows } = tileSpan(preset.size);
      const formerMark = hiddenPresets.includes(preset) ? ' · прежний' : '';
      const details = `Вид ${preset.id} · ${columns}×${rows}${formerMark}${otherTypes}`;
      return { object: objects.get(type)!, preset, title, details, hint };
    });
  });
}

const iconStyles = [
  { value: 'classic' as const, label: 'Текущая' },
  { value: 'colorful' as const, label: 'Цветная' },
];

/** Changes the look of tiles, and the data of visible ones. */
const Panel = observer(function Panel({ gallery }: { gallery: TileGallery }) {
  const { theme, settings } = useApp();
  const { examples, iconStyle, visibleTypes } = gallery;
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => void list.current!.scrollTo({ top: 0 }), [visibleTypes]);
  const typeCount = examples.reduce((sum, example) => sum + example.types.length, 0);
  return (
    <div ref={list} className={styles.panel}>
      <div className={styles.looks}>
        <Segments<IconStyleName>
          label="Значки"
          options={iconStyles}
          value={iconStyle}
          onChange={(style) => gallery.setIconStyle(style)}
          id="gallery.tiles"
        />
        <div className={styles.summary}>
          <p>{`Примеров: ${examples.length} · типов: ${typeCount}`}</p>
          <Button
            kind="text"
            icon={theme.isDark ? 'qelvo-icon-sun' : 'qelvo-icon-moon-stars'}
            label={theme.isDark ? 'Светлая тема' : 'Тёмная тема'}
            onPress={() => gallery.setDark(!theme.isDark)}
            id="gallery.theme"
          />
        </div>
      </div>
      <Section>
        <SwitchRow
          title={catalogText('app.fixedTileScale')}
          bound={bind(
            () => settings.current.fixedTileScale,
            (isFixed) => gallery.fixTileScale(isFixed),
          )}
          id="gallery.fixed"
        />
      </Section>
      <h2 className={styles.title}>Состояния видимых виджетов</h2>
      {visibleTypes.length === 0 && <p className={styles.hint}>Прокрутите доску до виджетов.</p>}
      {visibleTypes.map((type) => (
        <SampleControls key={type} gallery={gallery} type={type} />
      ))}
    </div>
  );
});
