/*
 * Draws the links and buses of a finished layout as one SVG layer that is hidden from assistive
 * technology. Coordinates come from the layout and path strings from the edge helpers, so this
 * code adds colour, arrows and animation. Links and bus pieces both go through Line, which draws
 * an unserved path plainly and a served one as a glow with moving dots or dashes on top.
 */
import { observer } from 'mobx-react-lite';
import { useApp } from '../../../../ui/appContext';
import { arrowPath, busPaths, edgePath } from './edges';
import type { SchemeLayout, SchemeLook } from './layout';
import styles from './scheme.module.css';
import { heatColour } from './schemeRules';

interface SchemeEdgesProps {
  layout: SchemeLayout;
  look: SchemeLook;
}

interface Flow {
  isServed: boolean;
  requestValue?: number;
}

/** The lines of the scheme, animated and coloured where heat flows. */
export const SchemeEdges = observer(function SchemeEdges({ layout, look }: SchemeEdgesProps) {
  const { theme } = useApp();
  const { edges, buses, isFromTop, width, height } = layout;
  // Links, bus pieces and whole buses all fit Flow, so a line and its arrow get the same colour.
  // Being unserved is checked first and hides the requested value.
  const colourOf = ({ isServed, requestValue }: Flow) => {
    if (!isServed) return 'var(--soft)';
    return look === 'icons' ? 'var(--accent)' : heatColour(requestValue, theme.isDark);
  };
  const arrow = (x: number, y: number, flow: Flow) => (
    <path className={styles.arrow} data-served={flow.isServed} d={arrowPath(x, y, isFromTop)} fill={colourOf(flow)} />
  );
  // A link that joins a bus has no arrow of its own, because the bus draws one where it reaches
  // the source.
  return (
    <svg className={styles.edges} width={width} height={height} data-look={look} aria-hidden>
      {edges.map((edge) => (
        <g key={edge.key}>
          <Line
            path={edgePath(edge, look, isFromTop, look === 'canvas' ? 8 : 0)}
            isServed={edge.isServed}
            colour={colourOf(edge)}
            hasDots={look === 'flow'}
          />
          {look !== 'flow' && !edge.joinsBus && arrow(edge.x2, edge.y2, edge)}
        </g>
      ))}
      {buses.map((bus) => (
        <g key={bus.sourceId}>
          {busPaths(bus, isFromTop, 9).map((piece) => (
            <Line key={piece.path} path={piece.path} isServed={piece.isServed} colour={colourOf(piece)} />
          ))}
          {arrow(bus.x, bus.endY, bus)}
        </g>
      ))}
    </svg>
  );
});

/**
 * The time of one pass along a path, whatever its length, so dots run faster on longer lines.
 */
const seconds = 2.4;

function Line(props: { path: string; isServed: boolean; colour: string; hasDots?: boolean }) {
  const { path, isServed, colour, hasDots } = props;
  if (!isServed) return <path className={styles.idle} d={path} />;
  // Negative start times put the dots in mid-course at once: at 0, -0.6, -1.2 and -1.8 s they are
  // a quarter of the path apart.
  return (
    <>
      <path className={styles.glow} d={path} stroke={colour} />
      {hasDots ? (
        [0, 1, 2, 3].map((quarter) => (
          <circle key={quarter} className={styles.dot} r="3.5" fill={colour}>
            <animateMotion
              dur={`${seconds}s`}
              begin={`${(-quarter * seconds) / 4}s`}
              repeatCount="indefinite"
              path={path}
            />
          </circle>
        ))
      ) : (
        <path className={styles.dashes} d={path} stroke={colour} />
      )}
    </>
  );
}
