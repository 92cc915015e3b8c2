import { observer } from 'mobx-react-lite';
import { mainSoftware, softwareName } from '../../core/catalog/binding/facts';
import { softwareState } from '../../core/catalog/binding/software';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import styles from './software.module.css';

interface VersionsSectionProps {
  object: CloudObject;
  /** For an object's information, where no update is offered. */
  isInfo?: boolean;
}

/** The installed and the available software of a device. */
export const VersionsSection = observer(function VersionsSection({ object, isInfo = false }: VersionsSectionProps) {
  const state = softwareState(object.ownJson);
  const update = !isInfo && typeof state === 'object' ? state : undefined;
  return (
    <div className={styles.versions}>
      <Section title={translate(isInfo ? 'Software update' : 'software.versions')} look="card">
        <Row title={translate('software.currentVersion')} value={mainSoftware(object) || '—'} id="software.current" />
      </Section>
      {update && (
        <Section look="card">
          <Row
            title={translate('software.availableVersion')}
            value={softwareName(update.version)}
            id="software.available"
          />
          {update.description && (
            <Row title={translate('software.versionDescription')} description={update.description} />
          )}
        </Section>
      )}
    </div>
  );
});
