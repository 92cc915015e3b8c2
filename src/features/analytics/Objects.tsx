import { observer } from 'mobx-react-lite';
import { pickObject } from '../../controls/picker/pickObject';
import { showObject } from '../../controls/showObject';
import { currentCatalog } from '../../core/catalog/catalog';
import { pageGraph } from '../../core/catalog/graphs';
import { deviceKind, isFamily, isFirstController, programmeKind, typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { useNavigator } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import styles from './analytics.module.css';
import type { TemplateRecord } from './analyticsRecord';
import { confirmDeletion } from './confirmDeletion';
import { canBind, isBound, type Template, type TemplateObject } from './template';

interface ObjectsProps {
  record: TemplateRecord;
  template: Template;
}

/** The objects of a template, which can be bound to its zones. */
export const Objects = observer(function Objects({ record, template }: ObjectsProps) {
  const navigator = useNavigator();
  const { objects } = template;
  const addObjects = async () => {
    const isNew = ({ id }: CloudObject) => !objects.some((object) => object.id === id);
    const pickedObjects = await pickObject(navigator, {
      title: catalogText('controllers.analyticsTemplate.addObjectsCta'),
      isMultiple: true,
      accepts: (object) => isCandidate(object) && isNew(object),
    });
    if (pickedObjects?.length) await record.addObjects(pickedObjects.map(({ id }) => id));
  };
  return (
    <div className={styles.cards}>
      <div className={styles.inset}>
        <p className={styles.hint}>{catalogText('app.analyticsObjectsHint')}</p>
        <Button
          kind="plain"
          icon="plus"
          label={catalogText('controllers.analyticsTemplate.addObjectsCta')}
          isDisabled={!record.work.canBegin}
          onPress={() => void addObjects()}
          id="analytics.objects.add"
        />
        {!objects.length && <p className={styles.hint}>{catalogText('controllers.analyticsTemplate.noObjects')}</p>}
      </div>
      {objects.map((object) => (
        <Section key={object.id} look="card">
          <ObjectCard record={record} template={template} object={object} />
        </Section>
      ))}
    </div>
  );
});

/** Whether the object is a controller's device, or a programme with a chart. */
function isCandidate({ type, systemId, isSystem }: CloudObject): boolean {
  const isCharted = () => currentCatalog().view(type, pageGraph) !== undefined;
  return !isSystem && systemId !== undefined && (typeCode(type).kind === deviceKind || isCharted());
}

interface ObjectCardProps extends ObjectsProps {
  object: TemplateObject;
}

const ObjectCard = observer(function ObjectCard({ record, template, object }: ObjectCardProps) {
  const { id, name, type, system } = object;
  const navigator = useNavigator();
  const { kind } = typeCode(type);
  const hasPage = !isFirstController(type) && !isFamily(type);
  const remove = async () => {
    const questionKey = 'app.analyticsRemoveObjects';
    if (await confirmDeletion(navigator, catalogText(`${questionKey}Title`), catalogText(`${questionKey}Confirm`)))
      await record.removeObject(object);
  };
  return (
    <div className={styles.card}>
      <div className={styles.named}>
        {hasPage ? (
          <Button
            kind="text"
            label={name}
            onPress={() => void showObject(navigator, { id, kind })}
            id={`analytics.object.${id}`}
          />
        ) : (
          <h3>{name}</h3>
        )}
        <Button
          kind="round"
          icon="qelvo-icon-trash-can"
          label={catalogText('global.delete')}
          isDestructive
          isDisabled={!record.work.canBegin}
          onPress={() => void remove()}
          id={`analytics.object.delete.${id}`}
        />
      </div>
      {system && <p>{system}</p>}
      <ZoneButtons record={record} template={template} object={object} />
    </div>
  );
});

/** Binds an object to zones, or says why it can't be bound to any. */
const ZoneButtons = observer(function ZoneButtons({ record, template, object }: ObjectCardProps) {
  const zones = template.zones.filter((zone) => canBind(object, zone));
  if (!zones.length) {
    const isProgramme = typeCode(object.type).kind === programmeKind;
    return <p>{catalogText(isProgramme ? 'app.analyticsProgramOnlyChart' : 'app.analyticsNoZonesForObject')}</p>;
  }
  return (
    <div className={styles.actions}>
      {zones.map((zone) => (
        <Button
          key={zone.id}
          kind="pill"
          label={zone.name}
          isSelected={isBound(template, object, zone)}
          isDisabled={!record.work.canBegin}
          onPress={() => void record.toggleBinding(object, zone)}
          id={`analytics.bind.${object.id}.${zone.id}`}
        />
      ))}
    </div>
  );
});
