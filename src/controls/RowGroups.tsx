import { observer } from 'mobx-react-lite';
import type { RowGroup } from '../core/catalog/binding/rowGroup';
import { translate } from '../core/texts/translate';
import { useApp } from '../ui/appContext';
import { Button } from '../ui/basics/Button';
import { useNavigator } from '../ui/navigation/page';
import { Row } from '../ui/rows/Row';
import { Section } from '../ui/rows/Section';
import { copyAndTell } from './copyAndTell';
import styles from './RowGroups.module.css';
import { showObject } from './showObject';

/** Titled groups of facts. Some can be copied, others open the object that they name. */
export const RowGroups = observer(function RowGroups({ groups }: { groups: readonly RowGroup[] }) {
  const navigator = useNavigator();
  return groups.map(({ title, rows }, groupIndex) => (
    <Section key={groupIndex} title={title} look="card">
      {rows.map((row, rowIndex) => (
        <Row
          key={rowIndex}
          title={row.title}
          value={<RowValue {...row} />}
          description={row.description}
          trailing={row.canCopy && <CopyButton text={row.value} isSmall />}
          onPress={row.object && (() => void showObject(navigator, row.object!))}
          hidesChevron
          id={row.id}
        />
      ))}
    </Section>
  ));
});

/** The value of a row with its detail below. The name of an object, with which the value begins, looks like a link. */
function RowValue({ value, detail, object }: RowGroup['rows'][number]) {
  return (
    <div className={styles.value}>
      {object && <span className={styles.object}>{object.name}</span>}
      {object ? value.slice(object.name.length) : value}
      {detail && <small>{detail}</small>}
    </div>
  );
}

export const CopyButton = observer(function CopyButton(props: {
  text: string;
  /** Replaces the notice "Copied". */
  done?: string;
  /** Shows a small icon without a circle. */
  isSmall?: boolean;
  id?: string;
}) {
  const { text, done, isSmall, id } = props;
  const app = useApp();
  const copy = () => void copyAndTell(app, text, done);
  return (
    <Button
      kind="round"
      icon="assets/icons/copy.svg"
      label={translate('Copy')}
      onPress={copy}
      className={isSmall ? styles.smallCopy : styles.copy}
      id={id}
    />
  );
});
