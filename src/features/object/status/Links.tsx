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

/** The programmes that control an object, and its radio adapter. */
export const Links = observer(function Links({ object }: { object: CloudObject }) {
  const links = object.valueAt('links');
  const programs = isJsonMap(links) ? entriesInOrder(links).map(([key]) => key) : [];
  const radio = loraLink(object);
  return (
    <>
      {programs.length > 0 && (
        <Line title={translate('Programm')}>
          {programs.map((key) => (
            <ProgramLink key={key} object={object} link={key} />
          ))}
        </Line>
      )}
      {radio && (
        <Line title={catalogText('devices.categories.loraAdapter')}>
          <Link target={radio.adapter} id={`object.lora-adapter.${object.id}`}>
            {loraLinkText(radio)}
          </Link>
        </Line>
      )}
    </>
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

function Line({ title, children }: { title: string; children: ReactNode }) {
  return (
    <p className={styles.line}>
      {title}: {children}
    </p>
  );
}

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
