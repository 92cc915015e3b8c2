import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { type HolderProps, showRecord } from '../../../controls/old/showRecord';
import { StateName } from '../../../controls/old/StateName';
import { readJsonPath } from '../../../core/json/read';
import { deviceAddressLabel } from '../../../core/model/old/deviceAddress';
import { kindName, objectIcon } from '../../../core/model/old/kinds';
import { DeviceRecord, interfaceGroups } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { hasMainValue, MainValue } from './MainValue';
import styles from './ObjectHead.module.css';
import { PowerLevel } from './PowerLevel';

interface ObjectHeadProps extends HolderProps {
  /** For a page that shows the state above. */
  hidesState?: boolean;
}

/** An object's kind, state and address, with a link to the programme that uses it. */
export const ObjectHead = observer(function ObjectHead({ holder, hidesState }: ObjectHeadProps) {
  const { record } = holder;
  const isRadio = record instanceof DeviceRecord && record.interfaceGroup === interfaceGroups.radio;
  const powerQuality = (isRadio && record.powerQuality) || 0;
  const battery = powerQuality >= 1 && powerQuality <= 4 ? powerQuality : undefined;
  const hasValue = hasMainValue(record);
  return (
    <>
      <Section look="card">
        {hasValue && <MainValue record={record} battery={battery} />}
        <Row
          leading={objectIcon(record)}
          title={kindName(record)}
          value={!hidesState && !hasValue && record.stateName.trim() && <StateName record={record} />}
          trailing={!hasValue && battery && <PowerLevel level={battery} />}
          description={deviceAddressLabel(record)}
        />
      </Section>
      <ProgrammeLink holder={holder} />
    </>
  );
});

/** The programme that uses an object, and whether that locks some of its settings. */
export const ProgrammeLink = observer(function ProgrammeLink({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record, programme } = holder;
  const isLocked = readJsonPath(['lk', 'control_locked'], record.json, 'flag');
  return (
    <>
      {(programme || holder.isUsed) && (
        <Button
          className={styles.programme!}
          isDisabled={!programme}
          onPress={() => void showRecord(navigator, programme!)}
          data-testid="object.programme"
        >
          {`${translate('Used in')} ${programme?.name ?? '...'}`}
        </Button>
      )}
      {isLocked && <p className={styles.locked}>{translate('Some settings used in programm')}</p>}
    </>
  );
});
