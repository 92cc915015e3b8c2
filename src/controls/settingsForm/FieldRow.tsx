import { observer } from 'mobx-react-lite';
import { adapted, type Bound } from '../../core/bound';
import type { Json } from '../../core/json/json';
import type { SettingsDocument } from '../../core/settings/settingsDocument';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { StatusPill } from '../../ui/basics/StatusPill';
import type { Option } from '../../ui/choices/ChoiceList';
import { AccentPicker } from '../../ui/colours/AccentPicker';
import { SchemePicker } from '../../ui/colours/SchemePicker';
import { CommittedField } from '../../ui/fields/CommittedField';
import { Description } from '../../ui/fields/Description';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { OptionRow } from '../../ui/rows/OptionRow';
import { Row } from '../../ui/rows/Row';
import { RowFrame } from '../../ui/rows/RowFrame';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { showFailure } from '../showFailure';
import { bindField } from './bindField';
import type { FormField } from './form';
import styles from './settingsForm.module.css';

interface FieldRowProps {
  document: SettingsDocument;
  field: FormField;
}

/** A setting, in the row for its kind. */
export const FieldRow = observer(function FieldRow({ document, field }: FieldRowProps) {
  const { notices } = useApp();
  const { id, title, description, kind, options = [], icon, handler } = field;
  const bound = bindField(document, field, (failure) => showFailure(notices, failure));
  const { value } = bound;
  const content = { title, description: noteOf(description), leading: icon, id };
  switch (kind) {
    case 'input-toggle':
      return <SwitchRow {...content} bound={adapted(bound, { value: value === true })} />;
    case 'select':
      return (
        <OptionRow
          {...content}
          bound={bound}
          options={options}
          chosen={handler?.chosen?.(value ?? null)}
          describe={handler?.below}
        />
      );
    case 'scheme':
      return <SchemePicker {...content} bound={bound as Bound<number>} options={options as Option<number>[]} />;
    case 'accent':
      return <AccentPicker {...content} bound={bound as Bound<string>} options={namesIn(options)} />;
    case 'input-text':
      return (
        <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
          <RowFrame
            title={title}
            description={content.description}
            leading={icon}
            below={
              <CommittedField
                placeholder={title}
                text={textOf(value)}
                onCommit={(text) => bound.set(text)}
                isDisabled={!bound.isEnabled}
                id={id}
              />
            }
          />
        </CommandOutline>
      );
    case 'badge': {
      const { connected = translate('badge.connected'), disconnected = translate('badge.disconnected') } = field;
      return (
        <Row
          {...content}
          value={<StatusPill isGood={value === true}>{value === true ? connected : disconnected}</StatusPill>}
        />
      );
    }
    case 'read-only':
      return <Row {...content} title={<Title field={field} />} value={textOf(value)} />;
    default:
      return <ActionRow field={field} />;
  }
});

/** Acts or informs, but stores no value. */
const ActionRow = observer(function ActionRow({ field }: { field: FormField }) {
  const { id, description, kind, icon, hasChevron = true, trailing, handler } = field;
  const { onPress } = handler ?? {};
  return (
    <Row
      title={<Title field={field} />}
      description={noteOf(handler?.description?.() ?? description)}
      leading={icon}
      value={handler?.value?.()}
      trailing={
        trailing ? (
          <Button
            kind="round"
            icon={trailing.icon}
            label={trailing.label}
            onPress={() => void trailing.onPress()}
            className={styles.link}
          />
        ) : (
          handler?.trailing?.()
        )
      }
      below={handler?.below?.(null)}
      onPress={onPress && (() => onPress())}
      hidesChevron={kind === 'info' || !hasChevron}
      id={id}
    />
  );
});

const Title = ({ field: { title, style } }: { field: FormField }) => (
  <span className={style && styles[style]}>{title}</span>
);

const noteOf = (description: string | undefined) => description && <Description text={description} />;

const textOf = (value: Json | undefined) => String(value ?? '');

const namesIn = (options: readonly Option<Json>[]) =>
  options.length ? options.map((option) => String(option.value)) : undefined;
