/*
 * Renders one object of the scheme as a button at the place the layout gave it, and opens the
 * object when pressed. The look selects one of three faces, which read the name and temperatures
 * from the object themselves. Node and faces are observers, so they render again when observable
 * values they have read change. The colours for heat and state are handed down as CSS custom
 * properties, which keeps colour logic out of the faces.
 */
import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { ModeIcon } from '../../../../controls/modes/ModeIcon';
import { showObject } from '../../../../controls/showObject';
import { statusColour } from '../../../../controls/tones';
import { isModeOn, modesOf, numberAt } from '../../../../core/catalog/binding/metrics';
import { objectStatus, objectStatusText } from '../../../../core/catalog/binding/status';
import { catalogIfLoaded } from '../../../../core/catalog/catalog';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { useApp } from '../../../../ui/appContext';
import { Icon } from '../../../../ui/icons/Icon';
import { useNavigator } from '../../../../ui/navigation/page';
import type { SchemeLook } from './layout';
import styles from './scheme.module.css';
import { formatTemperature, heatColour, schemeText } from './schemeRules';

interface SchemeNodeProps {
  object: CloudObject;
  look: SchemeLook;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A boiler or a circuit; a tap opens it. */
export const SchemeNode = observer(function SchemeNode({ object, look, x, y, width, height }: SchemeNodeProps) {
  const { theme } = useApp();
  const navigator = useNavigator();
  const actual = numberAt(object, 'dashboard.actual');
  // React leaves out a style property that is undefined, so a node without a measured temperature
  // starts without the heat colour. A measured 0 still gets one, because the check is for
  // undefined.
  const colours = {
    '--heat': actual === undefined ? undefined : heatColour(actual, theme.isDark),
    '--state': statusColour(objectStatus(object), 'page', theme.isDark),
  };
  // The tiles and canvas looks share the card. The look is also set as a data attribute on the
  // button, so styles can tell them apart.
  const Face = look === 'flow' ? FlowFace : look === 'icons' ? IconFace : CardFace;
  return (
    <Button
      className={styles.node!}
      style={{ left: x, top: y, width, height, ...colours }}
      onPress={() => void showObject(navigator, object)}
      data-look={look}
      data-testid={`scheme.node.${object.id}`}
    >
      <Face object={object} size={height} />
    </Button>
  );
});

interface FaceProps {
  object: CloudObject;
  /** The height of the node. */
  size: number;
}

/**
 * Renders nothing while the catalogue isn't loaded or if it has no icon for the type.
 */
const TypeIcon = ({ object, size }: FaceProps) => {
  const name = catalogIfLoaded()?.iconOf(object.type);
  return name ? <Icon name={name} size={size} /> : null;
};

/**
 * The measured temperature and the target, in this order; either can be undefined. The constant
 * assertion keeps the pair a tuple for destructuring.
 */
const temperaturesOf = (object: CloudObject) =>
  [numberAt(object, 'dashboard.actual'), numberAt(object, 'dashboard.setpoint.value')] as const;

/** A ring that fills as the circuit comes closer to its target. */
const FlowFace = observer(function FlowFace({ object, size }: FaceProps) {
  const [actual, target] = temperaturesOf(object);
  // A target of zero or below gives no usable ratio and leaves the ring empty, as does a missing
  // temperature. Otherwise the ratio is clamped: 18 of 24 fills 0.75 of the ring, and 26 of 24
  // fills it completely.
  const part =
    actual !== undefined && target !== undefined && target > 0 ? Math.min(Math.max(actual / target, 0), 1) : 0;
  // The layout makes nodes of this look 80 high, or 68 if many stand side by side. Icon and text
  // shrink for the lower ones.
  const isSmall = size <= 68;
  // A path length of 1 lets the dash array count in fractions of the circumference, so a dash of
  // 0.75 covers three quarters and the gap of 1 hides the rest. The arc is omitted at 0, because a
  // dash without length would still show as a dot with round line caps.
  return (
    <>
      <span className={styles.circle} style={{ width: size, height: size }}>
        <svg viewBox="0 0 92 92" aria-hidden>
          <circle cx="46" cy="46" r="42" />
          {part > 0 && (
            <circle className={styles.filled} cx="46" cy="46" r="42" pathLength="1" strokeDasharray={`${part} 1`} />
          )}
        </svg>
        <TypeIcon object={object} size={isSmall ? 20 : 24} />
        <span style={{ fontSize: isSmall ? 13 : 15 }}>{formatTemperature(actual)}</span>
      </span>
      <span className={styles.beside}>
        <span className={styles.name}>{object.name}</span>
        <small>{`${schemeText('controllers.widgets.circuit.target')} ${formatTemperature(target)}`}</small>
      </span>
    </>
  );
});

/**
 * Needs no size, unlike the ring, because the layout gives the icons look the same height for few
 * and many nodes.
 */
const IconFace = observer(function IconFace({ object }: FaceProps) {
  return (
    <>
      <span className={styles.circle}>
        <TypeIcon object={object} size={22} />
      </span>
      <span className={styles.beside}>
        <span className={styles.name}>{object.name}</span>
        <small>{temperaturesOf(object).map(formatTemperature).join(' / ')}</small>
      </span>
    </>
  );
});

const CardFace = observer(function CardFace({ object }: FaceProps) {
  const [actual, target] = temperaturesOf(object);
  const modes = modesOf(object, 'tile');
  const status = objectStatusText(object);
  // The rows for modes and status are optional, so the height of the content varies between
  // objects and has to be fitted. The ref is a function of the module and keeps its identity, so
  // React doesn't detach and attach it again at every render.
  return (
    <span className={styles.room}>
      <span className={styles.content} ref={fit}>
        <span className={styles.heading}>
          <TypeIcon object={object} size={16} />
          <span className={styles.name}>{object.name}</span>
        </span>
        {modes.length > 0 && (
          <span className={styles.modes}>
            {modes.map((mode) => (
              <ModeIcon key={mode.icon} name={mode.icon} isActive={isModeOn(object, mode)} size={16} />
            ))}
          </span>
        )}
        {status && <small className={styles.status}>{status}</small>}
        <span className={styles.values}>
          <span>
            <small>{schemeText('controllers.widgets.circuit.actual')}</small>
            {formatTemperature(actual)}
          </span>
          <span>
            <small>{schemeText('controllers.widgets.circuit.target')}</small>
            {formatTemperature(target)}
          </span>
        </span>
      </span>
    </span>
  );
});

/** Scales the content down if long names or many icons don't fit into the card. */
function fit(content: HTMLElement | null) {
  if (!content) return undefined;
  // The observer also reports once when it starts, which sets the first scale. Content 125 high in
  // a card of 100 is scaled to 0.8, while lower content stays at 1. A CSS scale doesn't change the
  // offset height, so the result neither distorts the next measurement nor triggers another one.
  const observer = new ResizeObserver(() => {
    content.style.scale = String(Math.min(1, content.parentElement!.clientHeight / content.offsetHeight));
  });
  observer.observe(content);
  // React runs the returned function when the element is removed, which ends the observation with
  // it.
  return () => observer.disconnect();
}
