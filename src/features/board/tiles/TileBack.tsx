import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { connectionLabel, mainSoftware, typeTitle } from '../../../core/catalog/binding/facts';
import { currentCatalog } from '../../../core/catalog/catalog';
import { typeName } from '../../../core/catalog/typeFacts';
import { programmeKind, typeCode } from '../../../core/model/typeCode';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';
import { useTileTextScale } from './look';
import { computedValue, useTile } from './tile';
import styles from './TileBack.module.css';
import { systemOf, TileHeader } from './TileHeader';

interface TileBackProps {
  isTurned: boolean;
  turnBack: () => void;
}

/** General facts about the object. The tile turns back once it is out of view. */
export const TileBack = observer(function TileBack({ isTurned, turnBack }: TileBackProps) {
  const { object, height } = useTile();
  const scale = useTileTextScale();
  const { foreground } = useApp();
  const list = useRef<HTMLDListElement>(null);
  useEffect(() => {
    if (!isTurned) return;
    const stopWaiting = when(() => !foreground.isActive, turnBack);
    const viewObserver = new IntersectionObserver(([entry]) => entry!.isIntersecting || turnBack());
    viewObserver.observe(list.current!);
    return () => {
      stopWaiting();
      viewObserver.disconnect();
      turnBack();
    };
  }, [isTurned, foreground, turnBack]);
  const facts = computedValue(() => factsOf(object));
  // Long values take a second line if there is room for it.
  const factHeight = (height - 50 * scale) / Math.max(facts.length, 1);
  const lines = factHeight >= (4 + 9.6 + 2 * 14.4) * scale ? 2 : 1;
  return (
    <>
      <TileHeader isOnBack />
      <dl
        ref={list}
        className={styles.facts}
        style={{ '--lines': lines }}
        aria-label={catalogText('controllers.object.generalInformation')}
      >
        {facts.map(([label, value]) => (
          <div key={label}>
            <dt>{catalogText(label)}</dt>
            <dd>{value ?? '—'}</dd>
          </div>
        ))}
      </dl>
    </>
  );
});

/** The subtypes above are heating programmes, whose variants have names of their own. */
const lastPlainProgramme = 4;

/** A controller's software version; the type or connection of other objects, and their controller. */
function factsOf(object: CloudObject): [label: string, value?: string][] {
  if (object.isSystem) {
    const software = mainSoftware(object);
    return software ? [['controllers.object.softwareVersion', software]] : [];
  }
  const { kind, subtype } = typeCode(object.type);
  const title = subtype > lastPlainProgramme ? typeTitle(object) : currentCatalog().view(object.type, typeName);
  return [
    kind === programmeKind ? ['app.type', title] : ['global.objectConnection', connectionLabel(object)],
    ['devices.categories.system', systemOf(object)?.name],
  ];
}
