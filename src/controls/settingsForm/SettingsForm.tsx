import { observer } from 'mobx-react-lite';
import type { SettingsDocument } from '../../core/settings/settingsDocument';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { TitleBar } from '../../ui/frames/TitleBar';
import { AnimatedHeight } from '../../ui/motion/AnimatedHeight';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { RetryButton } from '../../ui/states/RetryButton';
import { Skeleton } from '../../ui/states/Skeleton';
import { showFailure } from '../showFailure';
import { FieldRow } from './FieldRow';
import type { FormSection } from './form';
import styles from './settingsForm.module.css';

interface SettingsFormProps {
  document: SettingsDocument;
  /** Called on each render. */
  sections: () => readonly FormSection[];
  /** The title of the first card with rows that open a section. */
  header?: string;
}

/** Account settings in cards. They can't be used until the document has loaded, or that has failed. */
export const SettingsForm = observer(function SettingsForm({ document, sections, header }: SettingsFormProps) {
  const navigator = useNavigator();
  const shownSections = sections().filter(({ fields }) => fields.length > 0);
  const openSection = (section: FormSection) =>
    void navigator.push(SectionPage, { document, sections, section }, { title: section.caption });
  const hasNoStoredFields =
    shownSections.length > 0 && shownSections.every(({ fields }) => fields.every(({ path }) => !path));
  // Collapsed sections that follow each other share a card.
  const groups = groupNeighbours(shownSections, (one, next) => one.isCollapsed && next.isCollapsed);
  const firstLinks = groups.find(([section]) => section.isCollapsed);
  const isLoading = document.isEmpty && document.state !== 'failed';
  return (
    <AnimatedHeight>
      <div className={styles.form} inert={isLoading} aria-busy={isLoading}>
        {isLoading && !groups.length && <Skeleton kind="settings" rows={4} />}
        {!hasNoStoredFields && <LoadFailure document={document} />}
        {groups.map((group) => {
          const [section] = group;
          if (!section.isCollapsed)
            return <SectionCards key={section.id} document={document} section={section} hasTitle />;
          const title = group === firstLinks ? header : undefined;
          return <SectionLinks key={section.id} sections={group} title={title} onOpen={openSection} />;
        })}
      </div>
    </AnimatedHeight>
  );
});

interface SectionLinksProps {
  sections: readonly FormSection[];
  title?: string;
  onOpen: (section: FormSection) => void;
}

/** A card with a row for each section, which opens it. */
const SectionLinks = observer(function SectionLinks({ sections, title, onOpen }: SectionLinksProps) {
  return (
    <Section look="card" title={title}>
      {sections.map((section) => (
        <div key={section.id}>
          {section.banner?.()}
          <Row
            title={section.caption}
            description={section.description}
            leading={section.icon}
            onPress={() => onOpen(section)}
            id={section.id}
          />
        </div>
      ))}
    </Section>
  );
});

/** Groups consecutive items that belong together. */
function groupNeighbours<T>(items: readonly T[], belongTogether: (one: T, next: T) => boolean): [T, ...T[]][] {
  const groups: [T, ...T[]][] = [];
  for (const item of items) {
    const last = groups.at(-1);
    if (last && belongTogether(last.at(-1)!, item)) last.push(item);
    else groups.push([item]);
  }
  return groups;
}

const LoadFailure = observer(function LoadFailure({ document }: { document: SettingsDocument }) {
  const { notices } = useApp();
  const retry = async () => {
    await document.load();
    if (document.state === 'failed') showFailure(notices, document.error, translate('Refresh'));
  };
  if (document.state !== 'failed' || !document.isEmpty) return null;
  return (
    <Section look="card">
      <div className={styles.failure} role="alert">
        {translate('Settings are not loaded')}
        <RetryButton kind="plain" onRetry={() => void retry()} id="settings.retry" />
      </div>
    </Section>
  );
});

interface SectionCardsProps {
  document: SettingsDocument;
  section: FormSection;
  /** Whether to show the section's name. */
  hasTitle?: boolean;
}

/** The fields of a section, with a card for each group. */
const SectionCards = observer(function SectionCards({ document, section, hasTitle }: SectionCardsProps) {
  const { fields, banner, caption } = section;
  return groupNeighbours(fields, (one, next) => one.group === next.group).map((group, at) => {
    const { group: groupTitle } = group[0];
    const isNamedBySection = hasTitle && at === 0 && groupTitle === undefined;
    return (
      <div key={at}>
        {isNamedBySection && banner?.()}
        <Section look="card" title={groupTitle || (isNamedBySection && !banner ? caption : undefined)}>
          {group.map((field) => (
            <FieldRow key={field.id ?? field.title} document={document} field={field} />
          ))}
        </Section>
      </div>
    );
  });
});

interface SectionPageProps extends Pick<SettingsFormProps, 'document' | 'sections'> {
  /** As it was when the page opened; it may no longer exist. */
  section: FormSection;
}

const SectionPage = observer(function SectionPage({ document, sections, section: openedSection }: SectionPageProps) {
  const section = sections().find(({ id }) => id === openedSection.id) ?? openedSection;
  return (
    <PageFrame bar={<TitleBar title={section.caption ?? ''} />}>
      <div className={`${styles.form} ${styles.page}`}>
        <LoadFailure document={document} />
        <SectionCards document={document} section={section} />
      </div>
    </PageFrame>
  );
});
