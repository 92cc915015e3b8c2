import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { readJsonPath } from '../../core/json/read';
import { chosenBoiler, usesBoilerCatalog } from '../../core/model/old/adapterBoilers';
import { BoilerAdapterRecord } from '../../core/model/old/records/devices';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { Button } from '../../ui/basics/Button';
import { useServices } from '../../ui/services';
import styles from './boiler.module.css';

/** Part of the cloud's text for an error that it doesn't know. */
const unknownErrorPhrase = 'Мы ещё не знаем';

interface BoilerFaultProps {
  adapter: ObjectHolder;
  /**
   * For the head of a programme: shows the details only after a tap, and asks to report an unknown code even if the user
   * hasn't chosen his boiler.
   */
  isInProgramme?: boolean;
}

/** The boiler's error, if it has one. An unknown code can be reported to support. */
export const BoilerFault = observer(function BoilerFault({ adapter: { record }, isInProgramme }: BoilerFaultProps) {
  if (!(record instanceof BoilerAdapterRecord) || record.errorStatus !== 1) return null;
  const { errorCode = '', errorDetails = '', errorNotes } = record;
  const title = translate('Error: ') + errorCode;
  const isUnknown = errorDetails.includes(unknownErrorPhrase);
  // Support can identify the code only if the boiler is known.
  const offersReport = isInProgramme || usesBoilerCatalog(record) || legacyModel(record) !== 0;
  const details = (
    <>
      {errorDetails && <p>{errorDetails.replace(/<br\s*\/?>/gi, '\n')}</p>}
      {errorNotes.map((note, at) => (
        <p key={at} className={styles.error}>
          {note}
        </p>
      ))}
    </>
  );
  const canFold = isInProgramme && !isUnknown && (!!errorDetails || errorNotes.length > 0);
  return (
    <div className={styles.fault} data-testid="boiler.fault">
      {canFold ? (
        <FoldedDetails title={title}>{details}</FoldedDetails>
      ) : (
        <>
          <p className={styles.error}>{title}</p>
          {isUnknown ? offersReport && <ReportInvitation adapter={record} /> : details}
        </>
      )}
    </div>
  );
});

/** An error whose details a tap shows and hides. */
function FoldedDetails({ title, children }: { title: string; children: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Pressable
        className={styles.error!}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        data-testid="boiler.fault.details"
      >
        {title}
      </Pressable>
      {isOpen && <div className={styles.details}>{children}</div>}
    </>
  );
}

const ReportInvitation = observer(function ReportInvitation({ adapter }: { adapter: BoilerAdapterRecord }) {
  const { app } = useServices();
  const address = buildSettings.support?.whatsapp;
  if (!address) return null;
  const send = () => {
    const text = encodeURIComponent(unknownErrorMessage(adapter, app.session.account?.email ?? ''));
    void app.platform.openOutside(`${address}${address.includes('?') ? '&' : '?'}text=${text}`);
  };
  return (
    <>
      <p>{translate('Неизвестный код ошибки. Отправьте код нам в WhatsApp и мы добавим его в нашу базу')}</p>
      <div className={styles.report}>
        <Button
          label={translate('Отправить в WhatsApp')}
          icon="assets/icons/whatsapp.svg"
          onPress={send}
          id="boiler.sendError"
        />
      </div>
    </>
  );
});

/** In Russian for support, whatever the app's language. */
function unknownErrorMessage(adapter: BoilerAdapterRecord, login: string): string {
  const [brand, model] = usesBoilerCatalog(adapter) ? catalogNames(adapter) : [legacyName(adapter), ''];
  return [
    `Добрый день! Мой логин ${login}.`,
    `  Мой котел ${brand} ${model ? '- ' : ' '}${model}.`,
    `  Адаптер котла вычитал неизвестную ему ошибку ${adapter.errorCode ?? ''}. При этом котел на своем дисплее выходит код ...`,
  ].join('\n');
}

function catalogNames(adapter: BoilerAdapterRecord): [brand: string, model: string] {
  const { brandId, modelId, brand, model } = chosenBoiler(adapter);
  const noModel = brand?.models.length ? 'Не выбрано' : 'Все модели';
  return [brand?.name ?? (brandId ? '' : 'Не выбрано'), modelId ? (model?.name ?? noModel) : ''];
}

const legacyModel = ({ json }: BoilerAdapterRecord) => readJsonPath(['config', 'boiler_model'], json, 'integer') ?? 0;
const legacyName = (adapter: BoilerAdapterRecord) => adapter.allowedModels.get(legacyModel(adapter)) ?? '';
