import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { ActionRow } from '../../../controls/service/ActionRow';
import { SettingRow } from '../../../controls/SettingRow';
import { showObject } from '../../../controls/showObject';
import { bindControl } from '../../../core/catalog/binding/controlBinding';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { plainSearchText } from '../../../core/texts/searchText';
import { translate } from '../../../core/texts/translate';
import { endTyping } from '../../../ui/fields/isTyping';
import { SearchField } from '../../../ui/fields/SearchField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { ReachedEnd } from '../../../ui/lists/ReachedEnd';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { EmptyState } from '../../../ui/states/EmptyState';
import { AttentionSwitch } from '../contents/settings/AttentionSwitch';
import pageStyles from '../page.module.css';
import { renameObject } from '../renameObject';
import { HeatingMode } from '../status/HeatingMode';
import { type Entry, searchObject } from './entries';
import styles from './search.module.css';

/** Searches the settings, actions and tabs of one object. The results can be used in place. */
export default observer(function ObjectSearchPage({ object }: { object: CloudObject }) {
  const [text, setText] = useState('');
  const results = useRef<HTMLDivElement>(null);
  const change = (typed: string) => {
    setText(typed);
    results.current?.parentElement?.scrollTo(0, 0);
  };
  const bar = (
    <>
      <TitleBar title={translate('objectSearch.title')} />
      <div className={styles.field}>
        <SearchField
          placeholder={translate('objectSearch.placeholder')}
          onChange={change}
          autoFocus
          id="object.search.input"
        />
      </div>
    </>
  );
  return (
    <PageFrame bar={bar}>
      <div ref={results} className={`${pageStyles.page} ${styles.results}`} onTouchMove={endTyping}>
        <Results object={object} text={text} />
      </div>
    </PageFrame>
  );
});

/** How many results are rendered at a time. */
const pageSize = 20;

const Results = observer(function Results({ object, text }: { object: CloudObject; text: string }) {
  const { settings } = useServices().app;
  const [shownPart, setShownPart] = useState({ text, count: pageSize });
  if (shownPart.text !== text) setShownPart({ text, count: pageSize });
  const { count } = shownPart;
  const foundEntries = searchObject(object, text, settings.current.debugEnabled);
  if (foundEntries.length)
    return (
      <>
        {foundEntries.slice(0, count).map((entry) => (
          <Result key={entry.key} object={object} entry={entry} />
        ))}
        {foundEntries.length > count && (
          <ReachedEnd key={count} onReach={() => setShownPart({ text, count: count + pageSize })} />
        )}
      </>
    );
  if (!plainSearchText(text)) return <EmptyState icon="search" title={translate('objectSearch.prompt')} />;
  const title = translate(object.areSettingsLoaded ? 'accountSearch.empty' : 'objectSearch.loading');
  return <EmptyState icon="search" title={title} />;
});

const Result = observer(function Result({ object, entry }: { object: CloudObject; entry: Entry }) {
  const { navigator } = useServices();
  const { key, title } = entry;
  switch (entry.kind) {
    case 'attention':
      return <AttentionSwitch object={object} />;
    case 'modes':
      return (
        <div className={styles.modes}>
          <HeatingMode object={object} />
        </div>
      );
    case 'name': {
      const { isEnabled, whyNot } = bindControl(object, entry.name.control);
      return (
        <Section title={title} look="card">
          <Row
            title={object.name}
            isDisabled={!isEnabled}
            whyNot={whyNot}
            onPress={() => void renameObject(navigator, object, entry.name)}
            id={key}
          />
        </Section>
      );
    }
    case 'service':
      return (
        <Section title={title} look="card">
          <ActionRow object={object} action={entry.action} />
        </Section>
      );
    case 'tab':
      return (
        <Section look="card">
          <Row title={title} onPress={() => void showObject(navigator, object, entry.tab.id)} id={key} />
        </Section>
      );
    case 'setting':
      return (
        <Section title={title} look="card">
          <SettingRow object={object} entry={entry.setting} />
        </Section>
      );
  }
});
