import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import { Button } from 'react-aria-components/Button';
import { connectionLabel, serialNumber, typeTitle } from '../core/catalog/binding/facts';
import { objectStatus, objectStatusParts } from '../core/catalog/binding/status';
import { runningCatalog } from '../core/catalog/catalog';
import { typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { useApp } from '../ui/appContext';
import { CheckBox } from '../ui/basics/CheckBox';
import { Icon } from '../ui/icons/Icon';
import { onHold } from '../ui/lists/onHold';
import { textWidth } from '../ui/theme/textWidth';
import styles from './ObjectLine.module.css';
import { ObjectLines, useLines, useOverfull } from './ObjectLines';
import { statusColour } from './tones';

interface ObjectLineProps {
  object: CloudObject;
  /** Stands under the name in place of where the object is connected. */
  details?: string;
  /** What it shows may be old: its system can't be reached. */
  isDimmed?: boolean;
  /** Makes it a line to tick. */
  isChosen?: boolean;
  onPress?: (object: CloudObject) => void;
  /** When the line is held for a moment. */
  onHeld?: (object: CloudObject) => void;
  /** Shows and hides what lies below the object, by a tap on its icon. */
  fold?: Fold;
  /** What else stands in the row beside the line, such as its indent. */
  beside?: number;
  trailing?: ReactNode;
}

export interface Fold {
  readonly label: string;
  readonly isOpen: boolean;
  toggle: () => void;
}

/** An object of a list: what it is, where it is connected, and how it is. */
export const ObjectLine = observer(function ObjectLine(props: ObjectLineProps) {
  const line = <LineView {...props} />;
  return useLines() ? line : <ObjectLines>{line}</ObjectLines>;
});

/** Begins the identifiers of an object's line and its parts. */
export const lineId = ({ type, id, name }: CloudObject) => `object.${type}.${id}.${name}`;

const LineView = observer(function LineView(props: ObjectLineProps) {
  const { object, isDimmed, isChosen, onPress, onHeld, fold, beside = 0, trailing } = props;
  const lines = useLines()!;
  // Most of what the cloud tells of an object doesn't show here, and a list can be long.
  const line = computed(() => lineOf(object), { equals: compareStructural }).get();
  const details = props.details ?? line.details;
  const controller = computed(() => lines.controllerOf(object)).get();
  const below = [details, controller].filter(Boolean).join(' · ');
  // A box to tick doesn't count: while the user chooses, the lines stay as high as they were. Nor does the name of the
  // controller, which takes a second line where it needs one.
  const edges = 42 + beside + (trailing ? 44 : 0);
  useOverfull(lines, !lines.holds(widthOf({ ...line, details }), edges));
  const { id } = line;
  const icon = <Icon name={line.icon} />;
  const content = (
    <>
      {!fold && (
        <span className={styles.icon} data-testid={`${id}.icon`}>
          {icon}
        </span>
      )}
      <span className={styles.body}>
        <span className={styles.texts}>
          <span className={styles.name}>{line.name}</span>
          {below && <span className={styles.details}>{below}</span>}
        </span>
        <State line={line} />
      </span>
    </>
  );
  return (
    <div
      className={styles.line}
      {...(onHeld && onHold(() => onHeld(object)))}
      data-dimmed={isDimmed || undefined}
      data-chosen={isChosen || undefined}
      data-offline={line.status.name === 'noConnection' || undefined}
      data-high={lines.areHigh || undefined}
    >
      {fold && (
        <Button
          className={styles.fold!}
          aria-label={fold.label}
          aria-expanded={fold.isOpen}
          // The button at the end does the same.
          excludeFromTabOrder={!!trailing}
          onPress={fold.toggle}
          data-testid={`${id}.icon`}
        >
          {icon}
        </Button>
      )}
      {onPress && isChosen === undefined ? (
        <Button className={styles.content!} onPress={() => onPress(object)} data-testid={id}>
          {content}
        </Button>
      ) : (
        <div className={styles.content} data-testid={id}>
          {isChosen === undefined ? (
            content
          ) : (
            <CheckBox isChecked={isChosen} onChange={() => onPress?.(object)} id={`${id}.check`}>
              {content}
            </CheckBox>
          )}
        </div>
      )}
      {trailing}
    </div>
  );
});

interface LineWidthsProps {
  objects: readonly CloudObject[];
  /** What else stands in the row of an object beside its line. */
  besideOf?: (object: CloudObject) => number;
}

/** Lines that aren't drawn yet count too when their list decides how high all of them stand. */
export const LineWidths = observer(function LineWidths({ objects, besideOf }: LineWidthsProps) {
  const lines = useLines()!;
  const widths = useMemo(() => objects.map((object) => computed(() => widthOf(lineOf(object)))), [objects]);
  const fits = (object: CloudObject, at: number) => lines.holds(widths[at]!.get(), 42 + (besideOf?.(object) ?? 0));
  useOverfull(lines, !computed(() => objects.every(fits)).get());
  return null;
});

type Line = ReturnType<typeof lineOf>;

function lineOf(object: CloudObject) {
  return {
    id: lineId(object),
    icon: runningCatalog()?.iconOf(object.type) ?? 'qci-cube',
    name: object.name || typeTitle(object),
    details: detailsOf(object),
    status: objectStatus(object),
    state: objectStatusParts(object),
  };
}

/** The room that icon, name and state want beside each other, at the plain size of texts. */
function widthOf({ name = '', details = '', state: { text, unit } }: Line): number {
  const names = Math.max(15 * textWidth(name), 12 * textWidth(details, 500));
  const state = unit === undefined ? 12 * textWidth(text, 700) : 22 * textWidth(text, 400) + 12 * textWidth(unit, 400);
  return 24 + names + 16 + state;
}

/** What a programme is; of a device, where it is connected. */
function detailsOf(object: CloudObject): string | undefined {
  if (typeCode(object.type).kind === 2) return typeTitle(object);
  const serial = serialNumber(object);
  return [connectionLabel(object), serial && `SN ${serial}`].filter(Boolean).join(' · ');
}

/** The reading with its unit, else the state in words. A reading has a colour only when something is wrong. */
const State = observer(function State({ line: { status, state } }: { line: Line }) {
  const { theme } = useApp();
  const { text, unit } = state;
  const isCalm = unit !== undefined && status.tone !== 'danger' && status.tone !== 'warning';
  return (
    <span
      className={unit === undefined ? styles.state : styles.reading}
      style={isCalm ? {} : { color: statusColour(status, 'page', theme.isDark) }}
    >
      {text}
      {unit && <small>{unit}</small>}
    </span>
  );
});
