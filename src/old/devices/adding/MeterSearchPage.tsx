import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { showFailure } from '../../../controls/showFailure';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { twoDigits } from '../../../core/texts/dateText';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import { type Action, DialogActions } from '../../../ui/dialogs/DialogActions';
import dialogs from '../../../ui/dialogs/dialogs.module.css';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useBack, useHolder, useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './adding.module.css';
import { MeterSearch } from './meterSearch';

/** Explains how to connect a new electricity meter, and lets the controller search for it. */
export default observer(function MeterSearchPage({ system }: { system: SystemRecord }) {
  const { oldCabinet, foreground, notices } = useApp();
  const navigator = useNavigator();
  const search = useHolder(() => new MeterSearch(oldCabinet, foreground, system.id));
  // A second search could add the same meter twice.
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  const startSearch = () =>
    run(async () => {
      await search.start();
      if (search.state === 'searching') void navigator.dialog(SearchDialog, { search }, { dismissible: false });
    });
  return (
    <PageFrame bar={<TitleBar title={translate('Counter')} />}>
      <article className={styles.page}>
        <h2>{translate('Пошаговая инструкция:')}</h2>
        <ol className={styles.steps}>
          <li>
            <p>{translate('meter.connect')}</p>
            <Wiring />
          </li>
          <li>
            <p>{translate('Нажмите кнопку «Добавить» ниже')}</p>
            <Button
              label={translate('«Добавить»')}
              isBusy={isBusy}
              onPress={() => void startSearch()}
              id="meter.search"
            />
          </li>
          <li>
            <p>{translate('Система издаст три звуковых сигнала. Счетчик добавлен в систему.')}</p>
          </li>
        </ol>
        <section className={styles.help}>
          <h2>{translate('Не получилось')}</h2>
          <p>{translate('meter.notFound')}</p>
        </section>
      </article>
    </PageFrame>
  );
});

/** A drawing of the meter, the only device on the controller's port. */
const Wiring = () => (
  <svg className={styles.wiring} viewBox="0 0 300 110" aria-hidden>
    <rect x="1" y="15" width="110" height="80" rx="12" />
    <rect x="91" y="39" width="40" height="32" rx="6" data-port />
    <path d="M131 49 H 209 M131 61 H 209" />
    <rect x="209" y="5" width="90" height="100" rx="12" />
    <rect x="223" y="21" width="62" height="26" rx="5" />
    <path d="M226 84 h6 M244 84 h6 M262 84 h6 M280 84 h2" />
    <text x="46" y="60">
      {translate('Controller')}
    </text>
    <text x="111" y="59" data-port>
      {translate('ДОП')}
    </text>
    <text x="254" y="39">
      {translate('кВт·ч')}
    </text>
  </svg>
);

interface SearchDialogProps {
  search: MeterSearch;
  close: () => void;
}

const SearchDialog = observer(function SearchDialog({ search, close }: SearchDialogProps) {
  const { notices } = useApp();
  const { run } = useTaskRunner((failure) => showFailure(notices, failure));
  const { state, remaining, port } = search;
  const endSearch = () => {
    search.stop();
    close();
  };
  useBack(endSearch);
  const runAction = (id: string) => {
    if (id === 'meter.repeat') void run(() => search.start());
    else endSearch();
  };
  const cancel: Action = { id: 'meter.cancel', label: translate('Cancel'), isDestructive: true };

  let title = translate('Поиск счетчика');
  let actions = [cancel];
  let content: ReactNode;
  if (state === 'found') {
    title = translate('Счетчик добавлен');
    content = <p>{translate('meter.foundOnPort', port ?? '')}</p>;
    actions = [{ id: 'meter.done', label: translate('OK'), isDefault: true }];
  } else if (state === 'timeout') {
    content = <p>{translate('Счетчик найти не удалось.')}</p>;
    actions = [cancel, { id: 'meter.repeat', label: translate('Повторить поиск') }];
  } else
    content = (
      <>
        <div className={styles.spinner}>
          <Spinner />
        </div>
        <p className={styles.time} role="timer">{`${Math.floor(remaining / 60)}:${twoDigits(remaining % 60)}`}</p>
        <p>{translate('Отправляем команду системе...')}</p>
      </>
    );
  return (
    <div className={`${dialogs.group} ${dialogs.alert}`}>
      <div className={dialogs.wording}>
        <h2>{title}</h2>
        {content}
      </div>
      <DialogActions actions={actions} onChoose={runAction} />
    </div>
  );
});
