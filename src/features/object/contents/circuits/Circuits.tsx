import { observer } from 'mobx-react-lite';
import { showObject } from '../../../../controls/showObject';
import { statusColour } from '../../../../controls/tones';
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
import { EmptyState } from '../../../../ui/states/EmptyState';
import { Skeleton } from '../../../../ui/states/Skeleton';
import { areChildrenLoading } from '../devices/connectedDevices';
import { AddCircuitButton } from './AddCircuitButton';
import styles from './Circuits.module.css';

/** The circuits of a heating system, from the system's own event stream. */
export const Circuits = observer(function Circuits({ object }: { object: CloudObject }) {
  const idsAt = (...path: string[]) => readJsonPath(['dashboard', ...path], object.ownJson, 'integers') ?? [];
  const circuits = idsAt('children').flatMap((id) => relatedObject(object, id) ?? []);
  const cascade = idsAt('cascade', 'order');
  if (!circuits.length && areChildrenLoading(object)) return <Skeleton kind="list" />;
  return (
    <div className={styles.circuits}>
      {circuits.length > 0 ? (
        <Section look="card">
          {circuits.map((circuit) => (
            <Circuit key={circuit.id} circuit={circuit} isInCascade={cascade.includes(circuit.id)} />
          ))}
        </Section>
      ) : (
        <EmptyState icon="qci-program-heating-multi" title={translate('Circuits are not added')} />
      )}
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

/** The catalog's placeholder for a missing reading. */
function missingText({ type }: CloudObject, path: string): string {
  const metric = currentCatalog()
    .view(type, pageMetrics)
    .find(({ paths }) => paths[0] === path);
  return (metric && 'missing' in metric && metric.missing) || noValue;
}

const Circuit = observer(function Circuit({ circuit, isInCascade }: { circuit: CloudObject; isInCascade: boolean }) {
  const { theme } = useApp();
  const navigator = useNavigator();
  const temperature = (path: string) => {
    const value = numberAt(circuit, path);
    return value === undefined ? missingText(circuit, path) : `${readableNumber(value.toFixed(1))}°C`;
  };
  const facts = [
    [translate('Circuit mode'), modeName(circuit, numberAt(circuit, 'dashboard.mode.current')) ?? noValue],
    [translate('Circuit target'), temperature('dashboard.setpoint.value')],
    [translate('Circuit actual'), temperature('dashboard.actual')],
  ];
  return (
    <div className={styles.circuit} data-cascade={isInCascade || undefined}>
      <Row
        leading={<Icon name={currentCatalog().iconOf(circuit.type) ?? 'qci-cube'} size={32} />}
        title={circuit.name}
        below={
          <>
            <p className={styles.state} style={{ color: statusColour(objectStatus(circuit), 'page', theme.isDark) }}>
              {objectStatusText(circuit)}
            </p>
            <dl className={styles.facts}>
              {facts.map(([name, value]) => (
                <div key={name}>
                  <dt>{name}</dt>
                  <dd>{value}</dd>
                </div>
              ))}
            </dl>
          </>
        }
        hidesChevron
        onPress={() => void showObject(navigator, circuit)}
        id={`object.${circuit.id}`}
      />
    </div>
  );
});
