import { observer } from 'mobx-react-lite';
import { showObject } from '../../../../controls/showObject';
import { statusColour } from '../../../../controls/tones';
import { objectIcon } from '../../../../core/catalog/binding/facts';
import { numberAt } from '../../../../core/catalog/binding/metrics';
import { modeName } from '../../../../core/catalog/binding/modes';
import { objectStatus, objectStatusText } from '../../../../core/catalog/binding/status';
import { relatedObject } from '../../../../core/catalog/binding/values';
import { currentCatalog } from '../../../../core/catalog/catalog';
import { pageMetrics } from '../../../../core/catalog/readings';
import { readJsonPath } from '../../../../core/json/read';
import { isOldGeneration } from '../../../../core/model/removable';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { readableNumber } from '../../../../core/texts/readableNumber';
import { translate } from '../../../../core/texts/translate';
import { useApp } from '../../../../ui/appContext';
import { Icon } from '../../../../ui/icons/Icon';
import { useNavigator } from '../../../../ui/navigation/page';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { Skeleton } from '../../../../ui/states/Skeleton';
import { textWidth } from '../../../../ui/theme/textWidth';
import { areChildrenLoading } from '../devices/connectedDevices';
import { AddCircuitButton } from './AddCircuitButton';
import styles from './Circuits.module.css';

/** The circuits of a heating programme, from the programme's own event stream. */
export const Circuits = observer(function Circuits({ object }: { object: CloudObject }) {
  const idsAt = (...path: string[]) => readJsonPath(['dashboard', ...path], object.ownJson, 'integers') ?? [];
  const circuits = idsAt('children').flatMap((id) => relatedObject(object, id) ?? []);
  const cascade = idsAt('cascade', 'order');
  if (!circuits.length && areChildrenLoading(object)) return <Skeleton kind="list" />;
  return (
    <div className={styles.circuits} style={{ '--widest': Math.max(0, ...circuits.map(titleWidth)) }}>
      <h2 className={styles.heading}>{translate('Circuits')}</h2>
      <Section look="card">
        {circuits.map((circuit) => (
          <Circuit key={circuit.id} circuit={circuit} isInCascade={cascade.includes(circuit.id)} />
        ))}
        {!circuits.length && <p className={styles.empty}>{translate('Circuits are not added')}</p>}
      </Section>
      {cascade.length > 0 && <p className={styles.legend}>{translate('Circuit in cascade')}</p>}
      {!isOldGeneration(object.type, currentCatalog().types.get(object.type)) && (
        <div className={styles.add}>
          <AddCircuitButton object={object} />
        </div>
      )}
    </div>
  );
});

const noValue = '- -';

/** The width of a circuit's name with its state beside it, at the usual text size. */
function titleWidth(circuit: CloudObject): number {
  const state = objectStatusText(circuit);
  return state ? 17 * textWidth(circuit.name, 400, 'Dezoru') + 8 + 12 * textWidth(state, 700) : 0;
}

/** A temperature, or the catalog's placeholder for a missing one. */
function temperatureText(circuit: CloudObject, path: string): string {
  const value = numberAt(circuit, path);
  if (value !== undefined) return `${readableNumber(value.toFixed(1))}°C`;
  const metric = currentCatalog()
    .view(circuit.type, pageMetrics)
    .find(({ paths }) => paths[0] === path);
  return (metric && 'missing' in metric && metric.missing) || noValue;
}

const Circuit = observer(function Circuit({ circuit, isInCascade }: { circuit: CloudObject; isInCascade: boolean }) {
  const { theme } = useApp();
  const navigator = useNavigator();
  const mode = modeName(circuit, numberAt(circuit, 'dashboard.mode.current')) ?? noValue;
  return (
    <div className={styles.circuit} data-cascade={isInCascade || undefined}>
      <Row
        leading={
          <span className={styles.icon}>
            <Icon name={objectIcon(circuit)} size={32} />
          </span>
        }
        title={
          <span className={styles.title}>
            <span className={styles.name}>{circuit.name}</span>
            <span className={styles.state} style={{ color: statusColour(objectStatus(circuit), 'page', theme.isDark) }}>
              {objectStatusText(circuit)}
            </span>
          </span>
        }
        below={
          <div className={styles.facts}>
            <Fact name={translate('Circuit mode')} value={mode} />
            <Fact name={translate('Circuit target')} value={temperatureText(circuit, 'dashboard.setpoint.value')} />
            <Fact name={translate('Circuit actual')} value={temperatureText(circuit, 'dashboard.actual')} />
          </div>
        }
        hidesChevron
        onPress={() => void showObject(navigator, circuit)}
        id={`object.${circuit.id}`}
      />
    </div>
  );
});

function Fact({ name, value }: { name: string; value: string }) {
  return (
    <p>
      {name} <b>{value}</b>
    </p>
  );
}
