import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { readJsonPath } from '../../core/json/read';
import { deviceFault } from '../../core/model/choices';
import { translate } from '../../core/texts/translate';
import { writeDecimal } from '../../ui/fields/number';
import { Icon } from '../../ui/icons/Icon';
import { Section } from '../../ui/rows/Section';
import { Readings } from '../parts/Readings';
import styles from './AdapterState.module.css';
import type { HeatAdapterProps } from './HeatAdapter';

type AdapterStateProps = HolderProps & Pick<HeatAdapterProps, 'units'>;

/** The signals of the adapter as they are now, and whether anything is wrong. */
export const AdapterState = observer(function AdapterState({ holder: { record }, units }: AdapterStateProps) {
  const read = (key: string) => {
    const value = readJsonPath(['state', key], record.json, 'number');
    return value === undefined ? '--' : writeDecimal(value);
  };
  const fault = deviceFault(record);
  return (
    <Section look="card">
      <Readings
        values={[
          { label: `${translate('Выход')}, ${units.output}`, value: read('output') },
          { label: `${translate('Вход')}, ${units.input}`, value: read('input') },
        ]}
      />
      {fault && (
        <p className={styles.fault} data-alarm={fault.isFault || undefined}>
          {!fault.isFault && <Icon name="check" />}
          {fault.text}
        </p>
      )}
    </Section>
  );
});
