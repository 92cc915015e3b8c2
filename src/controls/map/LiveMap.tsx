import { type LngLat, Map as DrawnMap, Marker, setWorkerUrl } from 'maplibre-gl';
import 'maplibre-gl/dist/maplibre-gl.css';
import worker from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url';
import { observer } from 'mobx-react-lite';
import { type MouseEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { logLine } from '../../core/log/logLine';
import { shownLanguage } from '../../core/texts/language';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import type { Position } from '../../ui/fields/position';
import { ErrorBox } from '../../ui/states/ErrorBox';
import styles from './map.module.css';
import { loadMapStyle } from './mapStyle';
import type { MapMark, MapViewProps } from './MapView';
import { plainPlace } from './place';

setWorkerUrl(worker);

const maxFittedZoom = 16;
const defaultZoom = 12;

const placeAt = ({ lat, lng }: LngLat) => plainPlace({ latitude: lat, longitude: lng });
const pointOf = (place: Position): [longitude: number, latitude: number] => {
  const { latitude, longitude } = plainPlace(place);
  return [longitude, latitude];
};

/** The map itself, removed while its page is covered and restored as the user left it. */
export default observer(function LiveMap({ fallback, ...props }: MapViewProps) {
  const { contrast = 1, marks = [] } = props;
  const { platform } = useApp();
  const { frame, map, hasFailed } = useDrawnMap(props);
  useCentre(map, props);

  if (hasFailed)
    return (
      fallback ?? (
        <div className={styles.map}>
          <p className={styles.waiting}>{translate('map.impossible')}</p>
        </div>
      )
    );
  // Links in the map's credits would replace the app.
  const openLink = (event: MouseEvent) => {
    const link = event.target instanceof Element && event.target.closest('a');
    if (!link) return;
    event.preventDefault();
    void platform.openOutside(link.href);
  };
  const zoomButton = (icon: string, label: string, levels: number, id: string) => (
    <Button kind="round" icon={icon} label={label} onPress={() => map?.zoomTo(map.getZoom() + levels)} id={id} />
  );
  return (
    <div className={styles.map} onClickCapture={openLink}>
      <div ref={frame} className={styles.frame} data-testid="map" />
      {map && <Style map={map} contrast={contrast} />}
      {map && marks.map((mark) => <Mark key={mark.id} map={map} mark={mark} />)}
      <div className={styles.zoom}>
        {zoomButton('plus', translate('Zoom in'), 1, 'map.zoomIn')}
        {zoomButton('minus', translate('Zoom out'), -1, 'map.zoomOut')}
      </div>
    </div>
  );
});

/** Draws a map into the element with the ref `frame`, and reports its moves and taps. */
function useDrawnMap(props: MapViewProps) {
  const frame = useRef<HTMLDivElement>(null);
  const lastView = useRef<{ center: LngLat; zoom: number }>(undefined);
  const [map, setMap] = useState<DrawnMap>();
  const [hasFailed, setFailed] = useState(false);
  const createMap = useEffectEvent((container: HTMLElement): DrawnMap | undefined => {
    try {
      const map = new DrawnMap({
        container,
        ...(lastView.current ?? initialView(props)),
        maxZoom: 20,
        dragRotate: false,
        touchPitch: false,
        pitchWithRotate: false,
        attributionControl: { compact: false },
        locale: { 'Map.Title': translate('map') },
      });
      map.touchZoomRotate.disableRotation();
      map.keyboard.disableRotation();
      return map;
    } catch (error) {
      logLine(`Map: не показана: ${error}`);
      setFailed(true);
      return undefined;
    }
  });
  const reportView = useEffectEvent((map: DrawnMap) => {
    lastView.current = { center: map.getCenter(), zoom: map.getZoom() };
    props.onMoved?.(placeAt(map.getCenter()), map.getZoom());
  });
  const reportPress = useEffectEvent((place: LngLat) => props.onPress?.(placeAt(place)));
  useEffect(() => {
    const map = createMap(frame.current!);
    if (!map) return;
    map.on('moveend', () => reportView(map));
    map.on('click', ({ originalEvent: { target }, lngLat }) => {
      if (!(target instanceof Element && target.closest('[data-mark]'))) reportPress(lngLat);
    });
    map.on('error', ({ error }) => logLine(`Map: ${error.message}`));
    reportView(map);
    setMap(map);
    return () => {
      setMap(undefined);
      map.remove();
    };
  }, []);
  return { frame, map, hasFailed };
}

/** Moves the map when its props name another centre. */
function useCentre(map: DrawnMap | undefined, { centre, centreKey = 0, zoom }: MapViewProps): void {
  const target = centre && [...pointOf(centre), centreKey].join();
  const shownTarget = useRef(target);
  const moveToCentre = useEffectEvent((map: DrawnMap) => {
    map.easeTo({ center: pointOf(centre!), zoom: zoom ?? map.getZoom() });
  });
  useEffect(() => {
    if (!map || !target || shownTarget.current === target) return;
    shownTarget.current = target;
    moveToCentre(map);
  }, [map, target]);
}

/** The first position and zoom of a map. */
function initialView({ centre, zoom, marks = [] }: MapViewProps) {
  if (centre) return { center: pointOf(centre), zoom: zoom ?? defaultZoom };
  const points = marks.map(({ place }) => pointOf(place));
  if (!points.length) return { center: [60, 45] as [number, number], zoom: 1 };
  const edge = (side: (...numbers: number[]) => number): [number, number] => [
    side(...points.map(([longitude]) => longitude)),
    side(...points.map(([, latitude]) => latitude)),
  ];
  const bounds: [[number, number], [number, number]] = [edge(Math.min), edge(Math.max)];
  return { bounds, fitBoundsOptions: { padding: 72, maxZoom: maxFittedZoom } };
}

/** Loads the style for theme and language. If that fails, the previous one stays. */
const Style = observer(function Style({ map, contrast }: { map: DrawnMap; contrast: number }) {
  const { platform, theme } = useApp();
  const { isDark } = theme;
  const language = shownLanguage();
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    let isStale = false;
    setState((before) => (before === 'failed' ? 'loading' : before));
    loadMapStyle(platform.http, { isDark, contrast, language }).then(
      (style) => {
        if (isStale) return;
        map.setStyle(style, { diff: false });
        setState('shown');
      },
      (error: unknown) => {
        if (isStale) return;
        logLine(`Map: стиль не загружен: ${error}`);
        setState('failed');
      },
    );
    return () => {
      isStale = true;
    };
  }, [platform, map, isDark, contrast, language, attempt]);
  if (state === 'shown') return null;
  if (state === 'loading')
    return (
      <div className={styles.waiting}>
        <Spinner />
      </div>
    );
  return (
    <div className={styles.note}>
      <ErrorBox text={translate('map.noStyle')} onRetry={() => setAttempt(attempt + 1)} />
    </div>
  );
});

function Mark({ map, mark }: { map: DrawnMap; mark: MapMark }) {
  const { place, view, card, onMove } = mark;
  const [marker] = useState(() => {
    const element = document.createElement('div');
    element.dataset.mark = mark.id;
    return new Marker({ element }).setLngLat(pointOf(place));
  });
  const [longitude, latitude] = pointOf(place);
  const reportMove = useEffectEvent(() => onMove?.(placeAt(marker.getLngLat())));
  useEffect(() => {
    marker.addTo(map);
    const { unsubscribe } = marker.on('dragend', () => reportMove());
    return () => {
      unsubscribe();
      marker.remove();
    };
  }, [map, marker]);
  useEffect(() => void marker.setLngLat([longitude, latitude]), [marker, longitude, latitude]);
  const isMovable = !!onMove;
  useEffect(() => void marker.setDraggable(isMovable), [marker, isMovable]);
  return (
    <>
      {createPortal(view, marker.getElement())}
      {card && (
        <Card map={map} marker={marker}>
          {card}
        </Card>
      )}
    </>
  );
}

function Card({ map, marker, children }: { map: DrawnMap; marker: Marker; children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null);
  const follow = useEffectEvent(() => {
    const { x, y } = map.project(marker.getLngLat());
    frame.current!.style.setProperty('--left', `${x}px`);
    frame.current!.style.setProperty('--top', `${y}px`);
  });
  useLayoutEffect(() => {
    const subscriptions = [
      map.on('move', () => follow()),
      map.on('resize', () => follow()),
      marker.on('drag', () => follow()),
    ];
    return () => subscriptions.forEach(({ unsubscribe }) => unsubscribe());
  }, [map, marker]);
  // The mark may have moved since the last render.
  useEffect(() => follow());
  return (
    <div ref={frame} className={styles.card}>
      {children}
    </div>
  );
}
