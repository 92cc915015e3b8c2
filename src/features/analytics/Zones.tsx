import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { readableNumber } from '../../core/texts/readableNumber';
import { Button } from '../../ui/basics/Button';
import { useNavigator } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import styles from './analytics.module.css';
import type { TemplateRecord } from './analyticsRecord';
import { confirmDeletion } from './confirmDeletion';
import { stateName, type Template, unboundObjects, type Zone, zoneTypeOf } from './template';
import { ZoneEditor } from './ZoneEditor';

interface ZonesProps {
  record: TemplateRecord;
  template: Template;
}

export const Zones = observer(function Zones({ record, template }: ZonesProps) {
  const navigator = useNavigator();
  return (
    <div className={styles.cards}>
      {template.zones.map((zone) => (
        <Section key={zone.id} look="card">
          <ZoneCard record={record} template={template} zone={zone} />
        </Section>
      ))}
      <div className={styles.inset}>
        <Button
          kind="plain"
          icon="plus"
          label={catalogText('app.zoneAdd')}
          isDisabled={!record.work.canBegin}
          onPress={() => void navigator.push(ZoneEditor, { record })}
          id="analytics.zone.add"
        />
      </div>
    </div>
  );
});

const ZoneCard = observer(function ZoneCard({ record, template, zone }: ZonesProps & { zone: Zone }) {
  const navigator = useNavigator();
  const { id, name, type, colour } = zone;
  const unboundCount = unboundObjects(template, zone).length;
  const boundCount = template.bindings.filter((binding) => binding.zone === id).length;
  const isDisabled = !record.work.canBegin;
  const remove = async () => {
    const question = catalogText('app.zoneDeleteConfirm', { name });
    if (await confirmDeletion(navigator, catalogText('app.zoneDeleteTitle'), question)) await record.deleteZone(zone);
  };
  return (
    <div className={styles.card}>
      <h3>
        <i style={{ background: `#${colour}` }} />
        {name}
      </h3>
      <p>{catalogText(zoneTypeOf(type)?.name ?? String(type))}</p>
      <p>{conditionText(zone)}</p>
      <p>{catalogText('app.zoneBound', { count: boundCount })}</p>
      <div className={styles.actions}>
        <Button
          kind="pill"
          label={catalogText('global.settings')}
          isDisabled={isDisabled}
          onPress={() => void navigator.push(ZoneEditor, { record, zone })}
          id={`analytics.zone.edit.${id}`}
        />
        <Button
          kind="pill"
          label={catalogText('app.zoneBindAll', { count: unboundCount })}
          isDisabled={isDisabled || !unboundCount}
          onPress={() => void record.bindAll(zone)}
          id={`analytics.zone.bind.${id}`}
        />
        <Button
          kind="pill"
          label={catalogText('global.delete')}
          isDestructive
          isDisabled={isDisabled}
          onPress={() => void remove()}
          id={`analytics.zone.delete.${id}`}
        />
      </div>
    </div>
  );
});

/** "18.5 … 24 °C", or the names of the states. */
function conditionText({ type, min, max, states }: Zone): string {
  const zoneType = zoneTypeOf(type);
  if (zoneType?.states.length) return states.map(stateName).join(', ');
  const [from, to] = [min, max].map((limit) => readableNumber(String(limit ?? '—')));
  return `${from} … ${to} ${zoneType?.unit ? catalogText(zoneType.unit) : ''}`.trimEnd();
}
