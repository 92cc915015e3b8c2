import { observer } from 'mobx-react-lite';
import type { App } from '../../core/app';
import { fromDisplayTime, toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { pickDateTime } from '../../ui/dates/pickDateTime';
import { timeText } from '../../ui/dates/timeText';
import { showAlert } from '../../ui/dialogs/showAlert';
import { TextField } from '../../ui/fields/TextField';
import { intoSight } from '../../ui/motion/intoSight';
import { useDoubleTapGuard, useHolder, useNavigator } from '../../ui/navigation/page';
import { LoadingSpinner } from '../../ui/states/LoadingSpinner';
import { RetryButton } from '../../ui/states/RetryButton';
import { useFailureNotice } from '../../ui/useFailureNotice';
import { maxTariffs, type TypedTariff } from '../tariffs/tariffs';
import styles from '../tariffs/tariffs.module.css';
import { TariffsDraft } from '../tariffs/tariffsDraft';
import { UnsavedGuard } from '../UnsavedGuard';
import { useRequest } from '../useRequest';
import { Block } from './Block';
import type { KindProps } from './kind';

/** The last save of tariffs, which may still be in flight when the user returns to the tariffs. */
const lastSaves = new WeakMap<App, Promise<void>>();

/** A meter's energy prices by time of day, and the cost of a period. */
export default observer(function TariffsSetting(props: KindProps<'tariffs'>) {
  const { object, title, isDisabled } = props;
  const request = useRequest(props.request);
  const app = useApp();
  const draft = useHolder(() => new TariffsDraft(object.id, request, lastSaves.get(app)));
  const { isBusy, response } = draft;
  const whyUnsaved = () => (draft.isChanged && draft.message ? translate(draft.message) : undefined);
  useFailureNotice(() => draft.isSaving, whyUnsaved);

  if (response.state === 'loading' || response.state === 'idle') return <LoadingSpinner />;
  // A save replaces all tariffs in the cloud, so they must have loaded before any edit.
  if (!response.value) return <LoadFailure title={title} draft={draft} />;

  const isEnabled = object.isControllable && !isDisabled && !isBusy;
  const save = async () => {
    // Keeps the app active until the save has ended, even if the user leaves it.
    const endWork = app.foreground.keepActive();
    const saved = draft.save();
    lastSaves.set(app, saved);
    await saved;
    endWork();
    return whyUnsaved();
  };
  return (
    <>
      <UnsavedGuard draft={draft} save={save} />
      <TariffList title={title} draft={draft} isEnabled={isEnabled} onSave={() => void save()} />
      <CostCalculator draft={draft} isEnabled={isEnabled} />
    </>
  );
});

const reloadButton = () => ({ kind: 'pill', label: translate('Reload'), id: 'tariffs.reload' }) as const;

function LoadFailure({ title, draft }: { title: string; draft: TariffsDraft }) {
  return (
    <Block title={title}>
      <p className={styles.note} role="alert">
        {translate('Tariffs load failed')}
      </p>
      <div className={styles.actions}>
        <RetryButton {...reloadButton()} onRetry={() => void draft.load()} />
      </div>
    </Block>
  );
}

interface TariffListProps {
  title: string;
  draft: TariffsDraft;
  isEnabled: boolean;
  onSave: () => void;
}

const TariffList = observer(function TariffList({ title, draft, isEnabled, onSave }: TariffListProps) {
  const { rows, isChanged } = draft;
  // The next tariff moves up to the place of a removed one.
  useDoubleTapGuard(rows.length);
  return (
    <Block title={title}>
      {rows.map((row, at) => (
        <TariffFields key={row.key} draft={draft} row={row} at={at} isEnabled={isEnabled} />
      ))}
      {!rows.length && <p className={styles.note}>{translate('Tariffs empty')}</p>}
      <div className={styles.actions}>
        <Button
          kind="pill"
          label={translate('Add tariff')}
          isDisabled={!isEnabled || rows.length >= maxTariffs}
          onPress={() => draft.add(`${translate('Tariff')} ${rows.length + 1}`)}
          id="tariffs.add"
        />
        <Button
          kind="pill"
          label={translate('Save')}
          isDisabled={!isEnabled || !isChanged}
          onPress={onSave}
          id="tariffs.save"
        />
        <Button
          kind="pill"
          label={translate('Reset')}
          isDisabled={!isEnabled || !isChanged}
          onPress={() => draft.reset()}
        />
        <Button {...reloadButton()} isDisabled={!isEnabled} onPress={() => void draft.load()} />
      </div>
    </Block>
  );
});

interface TariffFieldsProps {
  draft: TariffsDraft;
  row: TypedTariff;
  at: number;
  isEnabled: boolean;
}

const TariffFields = observer(function TariffFields({ draft, row, at, isEnabled }: TariffFieldsProps) {
  const field = (name: 'name' | 'price' | 'start' | 'end', label: string) => (
    <TextField
      label={label}
      value={row[name]}
      onChange={(text) => draft.change(row.key, { [name]: text })}
      {...(name === 'price' && { inputMode: 'decimal', selectsAll: true })}
      isDisabled={!isEnabled}
      autoComplete="off"
      id={`tariffs.row.${at}.${name}`}
    />
  );
  return (
    <div className={styles.tariff}>
      {field('name', translate('Tariff name'))}
      {field('price', translate('Tariff price'))}
      {field('start', translate('Tariff start'))}
      {field('end', translate('Tariff end'))}
      <Button
        kind="round"
        icon="qelvo-icon-trash-can"
        label={translate('Delete')}
        isDisabled={!isEnabled}
        onPress={() => draft.remove(row.key)}
      />
    </div>
  );
});

interface CostCalculatorProps {
  draft: TariffsDraft;
  isEnabled: boolean;
}

/** The cost of a period at the saved tariffs. */
const CostCalculator = observer(function CostCalculator({ draft, isEnabled }: CostCalculatorProps) {
  const navigator = useNavigator();
  const { isBusy, message, cost } = draft;
  const calculate = async () => {
    const question = {
      title: translate('Unsaved tariffs'),
      text: translate('Calculate with saved tariffs'),
      actions: [
        { id: 'cancel', label: translate('Cancel') },
        { id: 'calculate', label: translate('Calculate'), isDefault: true },
      ],
    };
    if (!draft.isChanged || (await showAlert(navigator, question)) === 'calculate') await draft.calculate();
  };
  const pickEnd = async (end: 'from' | 'to', label: string) => {
    const time = await pickDateTime(navigator, { kind: 'moment', title: label, value: toDisplayTime(draft[end]) });
    if (time) draft.setPeriod(end, fromDisplayTime(time));
  };
  const periodButton = (end: 'from' | 'to', label: string) => (
    <Button
      kind="pill"
      label={`${label}: ${timeText('moment', toDisplayTime(draft[end]))}`}
      isDisabled={!isEnabled}
      onPress={() => void pickEnd(end, label)}
    />
  );
  return (
    <div className={styles.result}>
      <div className={styles.period}>
        {periodButton('from', translate('Period start'))}
        {periodButton('to', translate('Period end'))}
      </div>
      <Button
        label={translate('Calculate')}
        isBusy={isBusy}
        isDisabled={!isEnabled}
        onPress={() => void calculate()}
        id="tariffs.calculate"
      />
      {message && (
        <p className={styles.note} role="status" data-testid="tariffs.message">
          <span key={message} ref={intoSight}>
            {translate(message)}
          </span>
        </p>
      )}
      {cost && <pre data-testid="tariffs.result">{cost}</pre>}
    </div>
  );
});
