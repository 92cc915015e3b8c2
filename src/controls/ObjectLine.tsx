import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import { Button } from 'react-aria-components/Button';
import { connectionLabel, objectIcon, serialNumber, typeTitle } from '../core/catalog/binding/facts';
import { objectStatus, objectStatusParts } from '../core/catalog/binding/status';
import { programmeKind, typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { useApp } from '../ui/appContext';
import { CheckBox } from '../ui/basics/CheckBox';
import { Icon } from '../ui/icons/Icon';
import { longPressHandlers } from '../ui/lists/longPressHandlers';
import { textWidth } from '../ui/theme/textWidth';
import styles from './ObjectLine.module.css';
import { ObjectLines, useLineLayout, useOverfull } from './ObjectLines';
import { statusColour } from './tones';

interface ObjectLineProps {
  object: CloudObject;
  /** Replaces the text that says where the object is connected. */
  details?: string;
  /** Whether the values may be out of date, since the controller is offline. */
  isDimmed?: boolean;
  /** Whether the check box is ticked; if undefined, there is none. */
  isChosen?: boolean;
  onPress?: (object: CloudObject) => void;
  /** Called on a long press. */
  onHeld?: (object: CloudObject) => void;
  /** Shows or hides the rows below the object, by a tap on its icon. */
  fold?: Fold;
  /** The width of the rest of the row, such as an indent. */
  besideWidth?: number;
  trailing?: ReactNode;
}

export interface Fold {
  readonly label: string;
  readonly isOpen: boolean;
  toggle: () => void;
}

/** An object in a list: its name, connection and state. */
export const ObjectLine = observer(function ObjectLine(props: ObjectLineProps) {
  const line = <LineView {...props} />;
  return useLineLayout() ? line : <ObjectLines>{line}</ObjectLines>;
});

/** Prefix of the line's test ids. */
export const lineId = ({ type, id, name }: CloudObject) => `object.${type}.${id}.${name}`;

const LineView = observer(function LineView(props: ObjectLineProps) {
  const { object, isDimmed, isChosen, onPress, onHeld, fold, besideWidth = 0, trailing } = props;
  const layout = useLineLayout()!;
  // Most updates of an object don't change its line, and a list can be long.
  const line = computed(() => lineOf(object), { equals: compareStructural }).get();
  const details = props.details ?? line.details;
  const controller = computed(() => layout.controllerNameOf(object)).get();
  const subtitle = [details, controller].filter(Boolean).join(separator);
  // Leaves out the check box, so that lines keep their height during a selection, and the controller's name, which can
  // wrap.
  const restWidth = 42 + besideWidth + (trailing ? 44 : 0);
  useOverfull(layout, !layout.fits(widthOf({ ...line, details }), restWidth));
  const { id } = line;
  const icon = <Icon name={line.icon} />;
  return (
    <div
      className={styles.line}
      {...(onHeld && longPressHandlers(() => onHeld(object)))}
      data-dimmed={isDimmed || undefined}
      data-chosen={isChosen || undefined}
      data-offline={line.status.name === 'noConnection' || undefined}
      data-high={layout.hasStatesBelow || undefined}
    >
      {fold && (
        <Button
          className={styles.fold!}
          aria-label={fold.label}
          aria-expanded={fold.isOpen}
          // The trailing button toggles the fold too.
          excludeFromTabOrder={!!trailing}
          onPress={fold.toggle}
          data-testid={`${id}.icon`}
        >
          {icon}
        </Button>
      )}
      <Content id={id} isChosen={isChosen} onPress={onPress && (() => onPress(object))}>
        {!fold && (
          <span className={styles.icon} data-testid={`${id}.icon`}>
            {icon}
          </span>
        )}
        <span className={styles.body}>
          <span className={styles.texts}>
            <span className={styles.name}>{line.name}</span>
            {subtitle && <span className={styles.details}>{subtitle}</span>}
          </span>
          <State line={line} />
        </span>
      </Content>
      {trailing}
    </div>
  );
});

interface ContentProps {
  id: string;
  isChosen?: boolean;
  onPress?: () => void;
  children: ReactNode;
}

/** The icon and texts of a line: beside a check box, as a button, or plain. */
function Content({ id, isChosen, onPress, children }: ContentProps) {
  if (isChosen !== undefined)
    return (
      <div className={styles.content} data-testid={id}>
        <CheckBox isChecked={isChosen} onChange={() => onPress?.()} boxClass={styles.badge} id={`${id}.check`}>
          {children}
        </CheckBox>
      </div>
    );
  if (!onPress)
    return (
      <div className={styles.content} data-testid={id}>
        {children}
      </div>
    );
  return (
    <Button className={styles.content!} onPress={onPress} data-testid={id}>
      {children}
    </Button>
  );
}

interface UnrenderedLinesProps {
  objects: readonly CloudObject[];
  /** The width of the rest of an object's row. */
  besideOf?: (object: CloudObject) => number;
}

/** Also measures the lines that aren't rendered yet, since all lines share a layout. */
export const UnrenderedLines = observer(function UnrenderedLines({ objects, besideOf }: UnrenderedLinesProps) {
  const layout = useLineLayout()!;
  const widths = useMemo(() => objects.map((object) => computed(() => widthOf(lineOf(object)))), [objects]);
  const fits = (object: CloudObject, at: number) => layout.fits(widths[at]!.get(), 42 + (besideOf?.(object) ?? 0));
  useOverfull(layout, !computed(() => objects.every(fits)).get());
  return null;
});

/** Between the facts of a line. */
const separator = '  ·  ';

type Line = ReturnType<typeof lineOf>;

function lineOf(object: CloudObject) {
  return {
    id: lineId(object),
    icon: objectIcon(object),
    name: object.name || typeTitle(object),
    details: detailsOf(object),
    status: objectStatus(object),
    state: objectStatusParts(object),
  };
}

/** The width that icon, name and state need side by side, at text scale 1. */
function widthOf({ name = '', details = '', state: { text, unit } }: Line): number {
  const namesWidth = Math.max(15 * textWidth(name), 12 * textWidth(details, 500));
  const stateWidth =
    unit === undefined ? 12 * textWidth(text, 700) : 22 * textWidth(text, 400) + 12 * textWidth(unit, 400);
  return 24 + namesWidth + 10 + stateWidth;
}

/** The type of a programme, or where a device is connected. */
function detailsOf(object: CloudObject): string | undefined {
  if (typeCode(object.type).kind === programmeKind) return typeTitle(object);
  const serial = serialNumber(object);
  return [connectionLabel(object), serial && `SN ${serial}`].filter(Boolean).join(separator);
}

/** The reading, coloured only when something is wrong, or the state in words. */
const State = observer(function State({ line: { status, state } }: { line: Line }) {
  const { theme } = useApp();
  const { text, unit } = state;
  const hasPlainColour = unit !== undefined && status.tone !== 'danger' && status.tone !== 'warning';
  return (
    <span
      className={unit === undefined ? styles.state : styles.reading}
      style={hasPlainColour ? {} : { color: statusColour(status, 'page', theme.isDark) }}
    >
      {text}
      {unit && <small>{unit}</small>}
    </span>
  );
});
