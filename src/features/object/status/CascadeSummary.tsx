import { observer } from 'mobx-react-lite';
import { statusColour } from '../../../controls/tones';
import { statusFor } from '../../../core/catalog/binding/status';
import { relatedObject } from '../../../core/catalog/binding/values';
import { currentCatalog } from '../../../core/catalog/catalog';
import { isJsonMap } from '../../../core/json/json';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';
import { Icon } from '../../../ui/icons/Icon';
import { hasCascade } from './cascade';
import styles from './CascadeSummary.module.css';

/** The status of a heating programme's cascade, and the order in which its boilers take turns. */
export const CascadeSummary = observer(function CascadeSummary({ object }: { object: CloudObject }) {
  const { theme } = useApp();
  if (!isJsonMap(currentCatalog().config(object.type)?.circuits) || !hasCascade(object)) return null;
  const code = object.valueAt('dashboard.cascade.status');
  const status = statusFor(object, Number.isInteger(code) ? Number(code) : undefined);
  const order = object.valueAt('dashboard.cascade.order');
  const ids = Array.isArray(order) ? order.map(Number) : [];
  const isLoading = order === undefined && !object.areSettingsLoaded;
  const areNamesLoading = ids.some((id) => !relatedObject(object, id) && !object.isAbsent(id));
  return (
    <section className={styles.card} data-testid="object.cascade">
      <header className={styles.header}>
        <Icon name="Network" size={18} />
        <h2>{catalogText('controllers.object.cascade')}</h2>
        <strong style={{ color: statusColour(status, 'page', theme.isDark) }} data-testid="object.cascade.status">
          {status.label}
        </strong>
      </header>
      <p>
        {catalogText('controllers.object.cascadeCircuits')}:{' '}
        <b data-testid="object.cascade.count">{isLoading ? '—' : ids.length}</b>
      </p>
      {(isLoading || ids.length > 0) && (
        <p data-testid="object.cascade.order">
          {(!areNamesLoading && ids.map((id) => relatedObject(object, id)?.name ?? `#${id}`).join('  ·  ')) || '\u00a0'}
        </p>
      )}
    </section>
  );
});
