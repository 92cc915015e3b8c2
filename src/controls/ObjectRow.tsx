import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { objectStatus, objectStatusText } from '../core/catalog/binding/status';
import { runningCatalog } from '../core/catalog/catalog';
import type { CloudObject } from '../core/objects/cloudObject';
import { useApp } from '../ui/appContext';
import { Icon } from '../ui/icons/Icon';
import { CheckRow } from '../ui/rows/CheckRow';
import { Row } from '../ui/rows/Row';
import { statusColour } from './tones';

interface ObjectRowProps {
  object: CloudObject;
  /** What the list has to say of it, under its name. */
  description?: string;
  trailing?: ReactNode;
  /** Makes it a row to tick. */
  isChosen?: boolean;
  onPress?: () => void;
}

/** An object with its icon, name and state. */
export const ObjectRow = observer(function ObjectRow({
  object,
  description,
  trailing,
  isChosen,
  onPress,
}: ObjectRowProps) {
  const { theme } = useApp();
  const colour = statusColour(objectStatus(object), 'page', theme.isDark);
  const icon = <Icon name={runningCatalog()?.iconOf(object.type) ?? 'qci-cube'} />;
  const row = {
    title: object.name,
    description,
    value: <span style={{ color: colour }}>{objectStatusText(object)}</span>,
    id: `object.${object.id}`,
  };
  if (isChosen !== undefined)
    return <CheckRow {...row} trailing={icon} isChecked={isChosen} onChange={() => onPress?.()} />;
  return <Row {...row} leading={icon} trailing={trailing} onPress={onPress} hidesChevron />;
});
