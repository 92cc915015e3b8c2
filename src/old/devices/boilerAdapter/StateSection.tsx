import { observer } from 'mobx-react-lite';
import { BoilerFault } from '../../../controls/old/BoilerFault';
import { explainLostLink, hasLostLink, lostLinkHelp } from '../../../controls/old/boilerLink';
import { BoilerIcons, BoilerReadings } from '../../../controls/old/BoilerReadings';
import type { HolderProps } from '../../../controls/old/showRecord';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from './boilerAdapter.module.css';

/** The boiler's readings and faults, and a lost connection between adapter and boiler. */
export const StateSection = observer(function StateSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  return (
    <Section look="card">
      {hasLostLink(record) && (
        <Row
          leading={
            <span className={styles.alert}>
              <Icon name="alert" />
            </span>
          }
          title={lostLinkHelp(record).title}
          onPress={() => explainLostLink(navigator, holder)}
          id="boiler.lostLink"
        />
      )}
      <div>
        <BoilerReadings adapter={holder} />
        <BoilerIcons adapter={holder} />
        <BoilerFault adapter={holder} />
      </div>
    </Section>
  );
});
