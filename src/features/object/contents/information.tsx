/*
 * Builds the information tab from top to bottom: a summary that can be copied, groups of facts,
 * slots, versions, and a hint about sections the app does not know. The texts and facts come from
 * the catalog binding, and the parts without content are left out here, except for the facts and
 * slots, which are passed on as they are.
 */
import { observer } from 'mobx-react-lite';
import { CopyButton, RowGroups } from '../../../controls/RowGroups';
import { VersionsSection } from '../../../controls/software/VersionsSection';
import { informationOf, objectSummary, unknownSections } from '../../../core/catalog/binding/information';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { useNow } from '../../../ui/useNow';
import type { TabProps } from '../contents';
import { SlotsCard } from './buderus/SlotsCard';
import styles from './information.module.css';

/** Facts about an object, and for a controller a summary to send to support. */
export default observer(function Information({ object }: TabProps) {
  // One time serves both the summary and the facts, so that they agree within a render.
  const now = useNow();
  const summary = objectSummary(object, now);
  // The user sees a request to update the app; the names themselves are only in the paragraph's
  // title.
  const unknownNames = unknownSections(object);
  return (
    <div className={styles.information}>
      {summary && (
        <div className={styles.first}>
          <Section look="card">
            <div className={styles.summary}>
              <p>{summary}</p>
              <CopyButton text={summary} isSmall id="object.summary.copy" />
            </div>
          </Section>
        </div>
      )}
      <RowGroups groups={informationOf(object, now)} />
      <SlotsCard object={object} />
      {object.ownJson.versions != null && <VersionsSection object={object} isInfo />}
      {unknownNames.length > 0 && (
        <Section title={translate('Other information')} look="card">
          <p className={styles.unknown} title={unknownNames.join(', ')}>
            {translate('Update the app to see this information')}
          </p>
        </Section>
      )}
    </div>
  );
});
