import { observer } from 'mobx-react-lite';
import type { SettingsDocument } from '../../core/settings/settingsDocument';
import { Section } from '../../ui/rows/Section';
import { Row } from '../../ui/rows/Row';
import type { FormSection } from './form';

interface SettingsFormProps {
  document: SettingsDocument;
  /** Asked anew with each drawing. */
  sections: () => readonly FormSection[];
  /** The title of the first card that has none of its own. */
  header?: string;
}

/** Account settings in cards. */
export const SettingsForm = observer(function SettingsForm({ sections }: SettingsFormProps) {
  return sections().map((section) => (
    <Section key={section.id} look="card" title={section.caption}>
      {section.fields.map((field) => (
        <Row key={field.id} title={field.title} onPress={field.handler?.onPress && (() => field.handler!.onPress!())} />
      ))}
    </Section>
  ));
});
