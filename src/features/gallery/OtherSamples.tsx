import { observer } from 'mobx-react-lite';
import { BackupLine } from '../../controls/backups/BackupLine';
import type { FormField, FormSection } from '../../controls/settingsForm/form';
import { SettingsForm } from '../../controls/settingsForm/SettingsForm';
import type { Json } from '../../core/json/json';
import { SettingsDocument } from '../../core/settings/settingsDocument';
import { useHolder } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import type { PreviewState } from './gallery';

/** A backup whose buttons do nothing. */
export function BackupSample({ state }: { state: PreviewState }) {
  const button = { isBusy: state === 'busy', isDisabled: state === 'unavailable', onPress() {} };
  return (
    <Section look="card" title="Резервная копия">
      <BackupLine id={1} title="Локальная копия" name="backup.bin" restore={button} download={button} remove={button} />
    </Section>
  );
}

const option = (value: Json, label: string) => ({ value, label });

const fields: readonly FormField[] = [
  { title: 'Настройка toggle', path: 'demo.toggle', kind: 'input-toggle' },
  { title: 'Настройка text', path: 'demo.text', kind: 'input-text' },
  {
    title: 'Настройка select',
    path: 'demo.select',
    kind: 'select',
    options: [option('first', 'Первый'), option('second', 'Второй')],
  },
  {
    title: 'Настройка scheme',
    path: 'demo.scheme',
    kind: 'scheme',
    options: [option(0, 'Светлая'), option(1, 'Тёмная'), option(2, 'Системная')],
  },
  {
    title: 'Настройка accent',
    path: 'demo.accent',
    kind: 'accent',
    options: [option('brand', 'Золотой'), option('red', 'Красный'), option('blue', 'Голубой')],
  },
];

/** Settings that are stored nowhere. A save takes a second. */
class SampleSettings extends SettingsDocument {
  protected async fetch() {
    return { demo: { toggle: false, text: 'До запроса', select: 'first', scheme: 0, accent: 'brand' } };
  }

  protected save() {
    return new Promise((resolve) => setTimeout(resolve, 1000));
  }
}

const sections: readonly FormSection[] = fields.map((field, at) => ({
  id: `gallery.${field.path}`,
  caption: at === 0 ? 'Контролы настроек' : undefined,
  fields: [field],
  isCollapsed: false,
}));

/** The rows of "More", with settings that aren't saved. */
export const MenuSamples = observer(function MenuSamples() {
  const { document } = useHolder(() => {
    const document = new SampleSettings();
    return { document, open: () => void document.load() };
  });
  return <SettingsForm document={document} sections={() => sections} />;
});
