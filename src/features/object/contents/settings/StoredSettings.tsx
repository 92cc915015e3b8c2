import { observer } from 'mobx-react-lite';
import { isJsonMap, type Json, type JsonMap } from '../../../../core/json/json';
import { entriesInOrder } from '../../../../core/json/order';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { translate } from '../../../../core/texts/translate';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import styles from './StoredSettings.module.css';

/** The raw settings of a device of an unknown type, read-only. */
export const StoredSettings = observer(function StoredSettings({ object }: { object: CloudObject }) {
  const { type } = object;
  const settings = object.storedValueAt('settings');
  return (
    <>
      <Section look="card">
        <Row
          leading="qci-help"
          title={translate('Unknown device type')}
          description={`${translate('Settings as they are stored')}. type ${type} (0x${type.toString(16)})`}
        />
      </Section>
      {entriesInOrder(isJsonMap(settings) ? settings : {}).map(([name, value]) => (
        <Branch key={name} name={name} value={value} />
      ))}
    </>
  );
});

function Branch({ name, value }: { name: string; value: Json }) {
  const rows = isJsonMap(value) ? flatten(value) : [{ path: name, value }];
  return (
    rows.length > 0 && (
      <Section look="card" title={name}>
        {rows.map((row) => (
          <Row key={row.path} title={row.path} value={<span className={styles.value}>{formatValue(row.value)}</span>} />
        ))}
      </Section>
    )
  );
}

/** Flattens nested maps to dotted paths. */
const flatten = (map: JsonMap): { path: string; value: Json }[] =>
  entriesInOrder(map).flatMap(([key, value]) =>
    isJsonMap(value) && Object.keys(value).length
      ? flatten(value).map((row) => ({ ...row, path: `${key}.${row.path}` }))
      : { path: key, value },
  );

function formatValue(value: Json): string {
  if (value == null) return '—';
  if (Array.isArray(value)) return value.length ? value.map(formatValue).join(', ') : '[]';
  return isJsonMap(value) ? JSON.stringify(value) : String(value);
}
