import { translate } from '../../core/texts/translate';
import { Row } from '../../ui/rows/Row';
import styles from '../settings.module.css';
import type { KindProps } from './kind';

/** A control of a newer catalog, which this version of the app doesn't know. */
export default function UnknownSetting({ title, control }: KindProps<'unknown'>) {
  const note = <span className={styles.update}>{translate('Update the app to change this setting')}</span>;
  return (
    <div role="group" aria-description={control.name}>
      <Row title={title} below={note} />
    </div>
  );
}
