import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { connectionLabel, serialNumber, typeTitle } from '../../core/catalog/binding/facts';
import { objectStatus, objectStatusText, objectUnit } from '../../core/catalog/binding/status';
import { runningCatalog } from '../../core/catalog/catalog';
import { typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { statusColour } from '../../controls/tones';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import styles from './ObjectLine.module.css';

interface ObjectLineProps {
  object: CloudObject;
  /** What it shows may be old: its system can't be reached. */
  isDimmed?: boolean;
  /** Without it the line is there to be looked at, and its state is left out. */
  onPress?: (object: CloudObject) => void;
  trailing?: ReactNode;
}

/** An object of a list: what it is, where it is connected, and how it is. */
export const ObjectLine = observer(function ObjectLine({ object, isDimmed, onPress, trailing }: ObjectLineProps) {
  const { name } = objectStatus(object);
  const details = detailsOf(object);
  const content = (
    <>
      <Icon name={runningCatalog()?.iconOf(object.type) ?? 'qci-cube'} />
      <span className={styles.texts}>
        <span className={styles.name}>{object.name || typeTitle(object)}</span>
        {details && <span className={styles.details}>{details}</span>}
      </span>
      {onPress && <State object={object} />}
    </>
  );
  return (
    <div
      className={styles.line}
      data-dimmed={isDimmed || undefined}
      data-offline={name === 'noConnection' || undefined}
    >
      {onPress ? (
        <Button className={styles.content!} onPress={() => onPress(object)} data-testid={`object.${object.id}`}>
          {content}
        </Button>
      ) : (
        <div className={styles.content}>{content}</div>
      )}
      {trailing}
    </div>
  );
});

/** The reading with its unit, else the state in words. A reading has a colour only when something is wrong. */
const State = observer(function State({ object }: { object: CloudObject }) {
  const { theme } = useApp();
  const status = objectStatus(object);
  const text = objectStatusText(object);
  const colour = statusColour(status, 'page', theme.isDark);
  if (text === status.label) {
    return (
      <span className={styles.state} style={{ color: colour }}>
        {text}
      </span>
    );
  }
  const unit = objectUnit(object);
  const isWrong = status.tone === 'danger' || status.tone === 'warning';
  return (
    <span className={styles.reading} style={isWrong ? { color: colour } : {}}>
      {text.slice(0, text.length - unit.length)}
      <small>{unit}</small>
    </span>
  );
});

/** What a programme is; of a device, where it is connected. */
function detailsOf(object: CloudObject): string | undefined {
  if (typeCode(object.type).kind === 2) return typeTitle(object);
  const serial = serialNumber(object);
  return [connectionLabel(object), serial && `SN ${serial}`].filter(Boolean).join(' · ');
}
