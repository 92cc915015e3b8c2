import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { showObject } from '../../../controls/showObject';
import { loraLink, loraLinkText } from '../../../core/catalog/binding/loraLink';
import { relatedObject } from '../../../core/catalog/binding/values';
import { isJsonMap } from '../../../core/json/json';
import { entriesInOrder } from '../../../core/json/order';
import { programmeKind, typeCode } from '../../../core/model/typeCode';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import styles from './Links.module.css';

/** The LoRa adapter of a wireless device, with the signal strength. */
export const RadioLink = observer(function RadioLink({ object }: { object: CloudObject }) {
  const radio = loraLink(object);
  if (!radio) return null;
  return (
    <p className={styles.radio}>
      <Link target={radio.adapter} id={`object.lora-adapter.${object.id}`}>
        {loraLinkText(radio)}
      </Link>
      <small>{catalogText('devices.categories.loraAdapter')}</small>
    </p>
  );
});

/** The programmes that control an object. */
export const ProgramLinks = observer(function ProgramLinks({ object }: { object: CloudObject }) {
  const links = object.valueAt('links');
  const keys = isJsonMap(links) ? entriesInOrder(links).map(([key]) => key) : [];
  if (!keys.length) return null;
  return (
    <p className={styles.line}>
      {translate('Programm')}:
      {keys.map((key) => (
        <ProgramLink key={key} object={object} link={key} />
      ))}
    </p>
  );
});

/** A link to a programme, with its id while the name is unknown. */
const ProgramLink = observer(function ProgramLink({ object, link }: { object: CloudObject; link: string }) {
  const id = /^\d+$/.test(link) ? Number(link) : undefined;
  if (id === undefined) return <Link>#{link}</Link>;
  const linkedObject = relatedObject(object, id);
  const program = linkedObject && typeCode(linkedObject.type).kind === programmeKind ? linkedObject : undefined;
  return (
    <Link target={program ?? { id, kind: programmeKind }} id={`object.program.${id}`}>
      {program?.name || `#${link}`}
      <Icon name="forward" size={12} />
    </Link>
  );
});

interface LinkProps {
  target?: Parameters<typeof showObject>[1];
  id?: string;
  children: ReactNode;
}

function Link({ target, id, children }: LinkProps) {
  const navigator = useNavigator();
  const open = () => target && void showObject(navigator, target);
  return (
    <Button className={styles.link!} isDisabled={!target} onPress={open} data-testid={id}>
      {children}
    </Button>
  );
}
