/*
 * Explains the user's choice in words. A choice with a receiver is one request: the panel shows
 * the circuit, its value and why it sends it, then the source. A choice without one is a source
 * with all that it receives, and the sender's part is left out. The explanations come from
 * explainSender and explainSource; this code arranges them and adds the boilers and a warning if
 * there are any.
 */
import { observer } from 'mobx-react-lite';
import type { SchemeChoice } from './edges';
import type { SchemeModel } from './model';
import type { OpenCircuits } from './openCircuits';
import styles from './RequestPanel.module.css';
import { explainSender, explainSource } from './requests';
import { formatTemperature, schemeText } from './schemeRules';

interface RequestPanelProps {
  circuits: OpenCircuits;
  /** The request to explain, or all requests to a source. */
  choice: SchemeChoice;
}

/** Whether the scheme still shows what the user has chosen. */
function isInScheme({ nodes, links }: SchemeModel, { sourceId, receiverId }: SchemeChoice): boolean {
  // No link is needed here: a source as a whole can be explained as long as its node exists.
  if (receiverId === undefined) return nodes.some(({ id }) => id === sourceId);
  // Both ends must match. A link from source 5 to circuit 7 does not keep a choice of 5 and 8.
  return links.some((link) => link.sourceId === sourceId && link.receiverId === receiverId);
}

/** Explains what a circuit requests, and how the source handles it. */
export const RequestPanel = observer(function RequestPanel({ circuits, choice }: RequestPanelProps) {
  // The choice outlives changes to the scheme, since the parent keeps it. Without this check the
  // panel would try to explain a node or link that has gone.
  if (!isInScheme(circuits.model, choice)) return null;
  const { sourceId, receiverId } = choice;
  const source = explainSource(circuits.model, (id) => circuits.find(id), sourceId);
  // If the circuit cannot be found, the panel falls back to the title and content for a source
  // alone.
  const circuit = receiverId === undefined ? undefined : circuits.find(receiverId);
  const sender = circuit && explainSender(circuit);
  return (
    <section className={styles.panel} data-testid="scheme.request">
      <p>{schemeText(circuit ? 'app.schemeRequestTitle' : 'app.schemeIncomingTitle')}</p>
      <h3>{circuit ? `${circuit.name} → ${source.name}` : source.name}</h3>
      <div className={styles.values}>
        {sender && (
          <>
            <Value
              label={schemeText('app.schemeRequestValue')}
              value={sender.value}
              placeholder={schemeText('app.schemeNoValue')}
            />
            <span aria-hidden>→</span>
          </>
        )}
        <Value {...source} />
      </div>
      {sender && (
        <div data-empty={sender.value === undefined || undefined}>
          <p>{schemeText('app.schemeSender', { name: circuit.name })}</p>
          <p className={styles.why}>{sender.explanation}</p>
        </div>
      )}
      <div data-empty={source.value === undefined || undefined}>
        <p>{schemeText('app.schemeReceiver', { name: source.name })}</p>
        <p className={styles.why}>{source.explanation}</p>
      </div>
      {source.boilers.length > 0 && (
        <ul>
          {source.boilers.map(({ name, maximum, isTooWeak }, index) => (
            <li key={index}>
              <span className={isTooWeak ? styles.warning : undefined}>{name}</span>
              <span>
                {maximum === undefined ? '—' : schemeText('app.schemeBoilerMax', { value: formatTemperature(maximum) })}
              </span>
            </li>
          ))}
        </ul>
      )}
      {source.warning && <p className={`${styles.why} ${styles.warning}`}>{source.warning}</p>}
    </section>
  );
});

/**
 * The placeholder stands in for a missing value, and data-empty marks that case for the styles.
 * The attribute is left out, not set to false, when there is a value.
 */
const Value = ({ label, value, placeholder }: { label: string; value?: string; placeholder?: string }) => (
  <p className={styles.value} data-empty={value === undefined || undefined}>
    <small>{label}</small>
    {value ?? placeholder}
  </p>
);
