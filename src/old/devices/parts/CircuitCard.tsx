import { observer } from 'mobx-react-lite';
import { StateName } from '../../../controls/old/StateName';
import { readJsonPath } from '../../../core/json/read';
import { hasModeRules } from '../../../core/model/old/circuits';
import { heatingModeOf, heatingModeText } from '../../../core/model/old/heatingProgramme';
import { circuitIcon } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';
import { Row } from '../../../ui/rows/Row';
import styles from './CircuitCard.module.css';
import { reportedNumber } from './DeviceState';

interface CircuitCardProps {
  circuit: ObjectRecord;
  /** The programme that holds all circuits of the controller. */
  programme: ObjectRecord;
  onPress?: () => void;
}

/** A summary of a circuit: its state, mode and temperatures, and the heat that it is asked for and requests. */
export const CircuitCard = observer(function CircuitCard({ circuit, programme, onPress }: CircuitCardProps) {
  const mode = heatingModeOf(circuit);
  const facts = [
    [translate('Режим:'), mode && heatingModeText(mode)],
    [translate('Цель t °C:'), reportedNumber(circuit, 'value')],
    [translate('Факт.:'), reportedNumber(circuit, 'aim_value')],
    ...(hasModeRules(programme)
      ? [
          [translate('Входящий запрос:'), reportedNumber(circuit, 'in_heat_request_value')],
          [translate('Исходящий запрос:'), reportedNumber(circuit, 'out_heat_request_value')],
        ]
      : []),
  ];
  return (
    <div className={styles.card} data-cascade={readJsonPath(['config', 'in_cascade'], circuit.json, 'boolean')}>
      <Row
        title={
          <>
            <span className={styles.icon}>
              <Icon name={circuitIcon(circuit)} size={20} />
            </span>
            {circuit.name}
          </>
        }
        value={<StateName record={circuit} />}
        below={
          <dl className={styles.facts}>
            {facts.map(([name, value]) => (
              <div key={name}>
                <dt>{name}</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
        }
        hidesChevron
        onPress={onPress}
        id={`object.${circuit.id}`}
      />
    </div>
  );
});

/** Explains the colour of the cards whose circuits are in a cascade. */
export const CascadeLegend = observer(function CascadeLegend() {
  return <p className={styles.legend}>{translate('контур в каскаде')}</p>;
});
