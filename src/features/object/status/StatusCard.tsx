import { observer } from 'mobx-react-lite';
import { objectIndicators } from '../../../controls/indicators';
import { IndicatorChips } from '../../../controls/Indicators';
import { isControllerOffline } from '../../../controls/isControllerOffline';
import { PowerSwitch } from '../../../controls/PowerSwitch';
import { statusColour } from '../../../controls/tones';
import { objectStatus, objectStatusParts } from '../../../core/catalog/binding/status';
import { currentCatalog } from '../../../core/catalog/catalog';
import { infoItems } from '../../../core/catalog/info';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { toDisplayTime } from '../../../core/texts/displayTime';
import { relativeTime } from '../../../core/texts/relativeTime';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Hint } from '../../../ui/choices/Hint';
import { timeText } from '../../../ui/dates/timeText';
import { withUnit } from '../../../ui/fields/number';
import { wordWidth } from '../../../ui/theme/textWidth';
import { useNow } from '../../../ui/useNow';
import { ErrorCard } from './ErrorCard';
import { ProgramLinks, RadioLink } from './Links';
import { ObjectActions } from './ObjectActions';
import { Readings } from './Readings';
import { StateFlags } from './StateFlags';
import styles from './StatusCard.module.css';

/** The status, indicators, actions and readings of an object. */
export const StatusCard = observer(function StatusCard({ object }: { object: CloudObject }) {
  const { theme } = useApp();
  const status = objectStatus(object);
  const parts = objectStatusParts(object);
  const text = withUnit(parts.text, parts.unit);
  const isOffline = isControllerOffline(object) || status.name === 'noConnection';
  return (
    <section className={styles.card} data-offline={isOffline || undefined}>
      <div className={styles.top}>
        <div className={styles.line}>
          <div className={styles.place}>
            <p
              className={styles.state}
              style={{ '--em': wordWidth(text, 700), color: statusColour(status, 'page', theme.isDark) }}
              data-testid="object.status"
            >
              {text}
            </p>
          </div>
          <ObjectActions object={object} />
          <PowerSwitch object={object} id="object.power" />
        </div>
        <LastSession object={object} />
        <IndicatorChips indicators={objectIndicators(object, 'page')} />
        <RadioLink object={object} />
        <StateFlags object={object} />
        <ProgramLinks object={object} />
      </div>
      <Readings object={object} />
      <ErrorCard object={object} />
      {isOffline && (
        <p className={styles.note} data-testid="object.offline.hint">
          {translate('Offline last data hint')}
        </p>
      )}
    </section>
  );
});

/** The time since the controller's last contact with the cloud. */
const LastSession = observer(function LastSession({ object }: { object: CloudObject }) {
  const { session } = useApp();
  const now = useNow();
  const seconds = session.isDemo ? now.getTime() / 1000 : object.valueAt('dashboard.last_request');
  if (!currentCatalog().view(object.type, infoItems).includes('lastRequest') || typeof seconds !== 'number')
    return null;
  const time = new Date(Math.round(seconds * 1000));
  return (
    <p className={styles.since} data-testid="object.status.since">
      <Hint text={timeText('moment', toDisplayTime(time))}>
        {catalogText('app.lastSession', { when: relativeTime(time, now, true) })}
      </Hint>
    </p>
  );
});
