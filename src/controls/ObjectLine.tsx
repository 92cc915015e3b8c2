import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { connectionLabel, serialNumber, typeTitle } from '../core/catalog/binding/facts';
import { objectStatus, objectStatusParts } from '../core/catalog/binding/status';
import { runningCatalog } from '../core/catalog/catalog';
import { typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { useApp } from '../ui/appContext';
import { CheckBox } from '../ui/basics/CheckBox';
import { Icon } from '../ui/icons/Icon';
import styles from './ObjectLine.module.css';
import { statusColour } from './tones';

interface ObjectLineProps {
  object: CloudObject;
  /** Stands under the name in place of where the object is connected. */
  details?: string;
  hidesState?: boolean;
  /** What it shows may be old: its system can't be reached. */
  isDimmed?: boolean;
  /** Makes it a line to tick. */
  isChosen?: boolean;
  onPress?: (object: CloudObject) => void;
  trailing?: ReactNode;
}

/** An object of a list: what it is, where it is connected, and how it is. */
export const ObjectLine = observer(function ObjectLine(props: ObjectLineProps) {
  const { object, hidesState, isDimmed, isChosen, onPress, trailing } = props;
  // Most of what the cloud tells of an object doesn't show here, and a list can be long.
  const line = computed(() => lineOf(object), { equals: compareStructural }).get();
  const details = props.details ?? line.details;
  const id = `object.${object.id}`;
  const content = (
    <>
      <Icon name={line.icon} />
      <span className={styles.body}>
        <span className={styles.texts}>
          <span className={styles.name}>{line.name}</span>
          {details && <span className={styles.details}>{details}</span>}
        </span>
        {!hidesState && <State line={line} />}
      </span>
    </>
  );
  return (
    <div
      className={styles.line}
      data-dimmed={isDimmed || undefined}
      data-offline={line.status.name === 'noConnection' || undefined}
    >
      {onPress && isChosen === undefined ? (
        <Button className={styles.content!} onPress={() => onPress(object)} data-testid={id}>
          {content}
        </Button>
      ) : (
        <div className={styles.content}>
          {isChosen === undefined ? (
            content
          ) : (
            <CheckBox isChecked={isChosen} onChange={() => onPress?.(object)} id={id}>
              {content}
            </CheckBox>
          )}
        </div>
      )}
      {trailing}
    </div>
  );
});

type Line = ReturnType<typeof lineOf>;

function lineOf(object: CloudObject) {
  return {
    icon: runningCatalog()?.iconOf(object.type) ?? 'qci-cube',
    name: object.name || typeTitle(object),
    details: detailsOf(object),
    status: objectStatus(object),
    state: objectStatusParts(object),
  };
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
