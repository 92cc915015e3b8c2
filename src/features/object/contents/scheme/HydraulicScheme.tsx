/*
 * Draws a heating programme as a scheme and lets the user pick a request to have it explained. The
 * model from OpenCircuits and the user's look go into layOutScheme, whose positions then place the
 * frame, edges, labels and nodes. A tap on the drawing is turned into a choice by its coordinates,
 * while a label knows its own request; both set the same state, which RequestPanel shows below the
 * scheme.
 */
import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { statusColour } from '../../../../controls/tones';
import { numberAt } from '../../../../core/catalog/binding/metrics';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { useApp, useHub } from '../../../../ui/appContext';
import { dragSideways } from '../../../../ui/lists/dragSideways';
import { Skeleton } from '../../../../ui/states/Skeleton';
import { areChildrenLoading } from '../devices/connectedDevices';
import { choiceAt, type SchemeChoice } from './edges';
import { layOutScheme, type SchemeEdge, type SchemeLayout, type SchemeLook } from './layout';
import type { OpenCircuits } from './openCircuits';
import { RequestPanel } from './RequestPanel';
import styles from './scheme.module.css';
import { SchemeEdges } from './SchemeEdges';
import { SchemeNode } from './SchemeNode';
import { formatTemperature, heatColour, schemeText } from './schemeRules';

/** Boilers and circuits with their heat requests. A tap on a request explains it. */
export const HydraulicScheme = observer(function HydraulicScheme({ circuits }: { circuits: OpenCircuits }) {
  const { theme } = useApp();
  const { userSettings } = useHub();
  // Stays undefined until the first tap, and until then no panel is drawn.
  const [choice, setChoice] = useState<SchemeChoice>();
  const panel = useRef<HTMLDivElement>(null);
  // Scrolls to the panel, since the scheme above it may fill the screen.
  useEffect(() => {
    if (choice) panel.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [choice]);
  const { view: look, isFromTop } = userSettings.schemeView;
  const { model, programme } = circuits;
  // An empty model can mean that circuits are still on their way. Only when nothing more is
  // loading does the next line say that there are none.
  if (!model.nodes.length && areChildrenLoading(programme)) return <Skeleton kind="settings" rows={4} />;
  if (!model.nodes.length) return <p className={styles.empty}>{schemeText('controllers.object.circuitsNotAdded')}</p>;

  // The layout is read through a computed with a structural comparison, so a change inside the
  // model redraws the scheme only if positions or other layout values differ. This is not a React
  // hook, so it may follow the early returns.
  const layout = computed(() => layOutScheme(model, look, isFromTop), { equals: compareStructural }).get();
  const { width, height, nodeWidth, nodeHeight, nodes, edges, frame } = layout;
  // Finds what lies under a tap on the layer that covers the drawing. A tap that hits nothing
  // keeps the earlier choice, so the panel does not close.
  const tap = ({ currentTarget, clientX, clientY }: MouseEvent) => {
    const box = currentTarget.getBoundingClientRect();
    // The drawing may appear at another size than its layout. With a layout 600 wide shown at 300
    // pixels, the scale is 2, and a tap 50 pixels from the left is looked up at 100. The same
    // scale serves both axes, so the layer must keep the layout's proportions.
    const scale = width / box.width;
    const tappedChoice = choiceAt(layout, look, (clientX - box.left) * scale, (clientY - box.top) * scale);
    if (tappedChoice) setChoice(tappedChoice);
  };
  return (
    <div className={styles.tab} style={{ '--warning': statusColour({ tone: 'warning' }, 'page', theme.isDark) }}>
      <div className={styles.viewport} data-testid="scheme.viewport">
        <div className={styles.scroll} data-sideways data-testid="scheme.scroll" onPointerDownCapture={dragSideways}>
          <div
            className={styles.scheme}
            style={{ width, height }}
            data-look={look}
            data-from={isFromTop ? 'top' : 'bottom'}
            data-testid={`scheme.${look}`}
          >
            {frame && <div className={styles.frame} style={frame} />}
            <SchemeEdges layout={layout} look={look} />
            <div className={styles.taps} onClick={tap} data-testid="scheme.taps" />
            <Outside programme={programme} />
            {edges.map((edge) => (
              <RequestLabel key={edge.key} edge={edge} look={look} onPress={setChoice} />
            ))}
            {nodes.map(({ id, x, y }) => {
              // A node can be in the model without an object to show; it is then left out.
              const object = circuits.find(id);
              return (
                object && <SchemeNode key={id} {...{ object, look, x, y }} width={nodeWidth} height={nodeHeight} />
              );
            })}
            {frame && <CascadeCaption programme={programme} look={look} frame={frame} isFromTop={isFromTop} />}
          </div>
        </div>
      </div>
      <div ref={panel} className={styles.answer}>
        {choice && <RequestPanel circuits={circuits} choice={choice} />}
      </div>
    </div>
  );
});

const Outside = observer(function Outside({ programme }: { programme: CloudObject }) {
  const temperature = numberAt(programme, 'dashboard.sensors.outside');
  // Compares with undefined, so that a temperature of 0 is still shown.
  if (temperature === undefined) return null;
  return <p className={styles.outside}>{`${schemeText('overview.outside')} ${formatTemperature(temperature)}`}</p>;
});

interface RequestLabelProps {
  edge: SchemeEdge;
  look: SchemeLook;
  /**
   * Gets both ends of the edge, so that the panel explains this one request and not all requests
   * to the source.
   */
  onPress: (choice: SchemeChoice) => void;
}

const RequestLabel = observer(function RequestLabel({ edge, look, onPress }: RequestLabelProps) {
  const { theme } = useApp();
  const { key, receiverId, sourceId, requestValue, isServed, x1, curveLevel } = edge;
  // Without a value there is no label, but the edge still goes to SchemeEdges.
  if (requestValue === undefined) return null;
  // A request that is not served gets no heat colour. The data attributes below turn false into
  // undefined because React would otherwise write the text "false", and a style for the bare
  // attribute would match it. A request counts as hot from 60 upwards.
  const heat = isServed ? heatColour(requestValue, theme.isDark) : undefined;
  return (
    <Button
      className={styles.request!}
      style={{ left: x1, top: curveLevel, '--heat': heat }}
      onPress={() => onPress({ receiverId, sourceId })}
      data-look={look}
      data-served={isServed || undefined}
      data-hot={requestValue >= 60 || undefined}
      data-testid={`scheme.edge.${key}`}
    >
      {formatTemperature(requestValue)}
    </Button>
  );
});

interface CascadeCaptionProps {
  programme: CloudObject;
  look: SchemeLook;
  frame: NonNullable<SchemeLayout['frame']>;
  isFromTop: boolean;
}

/**
 * Names the cascade at the edge of its frame. In the icons look it also gives the actual and
 * target readings, as far as they are known, joined to the name by dots.
 */
const CascadeCaption = observer(function CascadeCaption({ programme, look, frame, isFromTop }: CascadeCaptionProps) {
  const readings = [
    ['app.hydraulicSeparatorActual', numberAt(programme, 'dashboard.cascade.actual')],
    ['app.hydraulicSeparatorTarget', numberAt(programme, 'dashboard.cascade.setpoint.value')],
  ] as const;
  // The other looks get no readings here, so their caption is the name alone.
  const shownReadings = readings.filter(([, value]) => look === 'icons' && value !== undefined);
  const texts = shownReadings.map(([key, value]) => `${schemeText(key)} ${formatTemperature(value)}`);
  const bottom = frame.top + frame.height;
  // The caption sits at the top of the frame if the scheme runs from the top, else at its bottom.
  // On the canvas it lies inside: a frame from 100 to 300 puts it at 106 or 274. In the other
  // looks it starts above the edge, at 90 or 290, or at 291 for tiles from the bottom. In the flow
  // look, left is the middle of the frame.
  const position =
    look === 'canvas'
      ? { left: frame.left + 6, top: isFromTop ? frame.top + 6 : bottom - 26 }
      : {
          left: frame.left + (look === 'flow' ? frame.width / 2 : look === 'tiles' ? 14 : 12),
          top: isFromTop ? frame.top - 10 : bottom - (look === 'tiles' ? 9 : 10),
        };
  return (
    <p className={styles.cascade} style={position} data-look={look}>
      {[schemeText('controllers.object.cascade'), ...texts].join(' · ')}
    </p>
  );
});
