import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ObjectLines } from '../../controls/ObjectLines';
import { showObject } from '../../controls/showObject';
import { logLine } from '../../core/log/logLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { LiveRegion } from '../../ui/basics/LiveRegion';
import { endTyping } from '../../ui/fields/isTyping';
import { SearchField } from '../../ui/fields/SearchField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { BackButton } from '../../ui/navigation/BackButton';
import { useHolder, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { type Services, useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ProgressLine } from '../../ui/states/ProgressLine';
import type * as More from '../more/searchableSections';
import { AccountSearch, type SearchSources } from './accountSearch';
import { type AppEntry, findEntries, kindEntries, pageEntries } from './appEntries';
import { ResultRow } from './ResultRow';
import styles from './search.module.css';

interface SearchPageProps {
  text?: string;
  /** Limits the search to a type, or to a family of types. */
  type?: number;
  title?: string;
  /** Shared by the search that opened this one. */
  sources?: SearchSources;
}

/** Searches objects, pages of the app and kinds of objects. */
const SearchPage = observer(function SearchPage({ text = '', type, title, sources }: SearchPageProps) {
  const services = useServices();
  const { app, hub, navigator } = services;
  const search = useHolder(() => new AccountSearch(app, hub, text, type, sources));
  const { objects } = search.sources;
  const { isTop } = usePage();
  useEffect(() => {
    const leave = (event: KeyboardEvent) => {
      if (!isTop || event.key !== 'Escape' || event.isComposing) return;
      // The field would only be cleared.
      event.stopPropagation();
      navigator.back();
    };
    document.addEventListener('keydown', leave, { capture: true });
    return () => document.removeEventListener('keydown', leave, { capture: true });
  }, [navigator, isTop]);
  const bar = (
    <>
      <TitleBar title={title ?? translate('accountSearch.title')} leading={<BackButton id="search.back" />} />
      <div className={styles.field}>
        <SearchField
          initialText={text}
          placeholder={translate('accountSearch.placeholder')}
          onChange={(typed) => search.change(typed)}
          autoFocus
          id="search.input"
        />
      </div>
    </>
  );
  return (
    <PageFrame bar={bar}>
      <PullToRefresh onRefresh={() => objects.refresh()} id="search.results">
        <div className={styles.page} onTouchMove={endTyping}>
          <Results search={search} />
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});
export default SearchPage;

/** How many more objects are drawn at a time. */
const pageSize = 60;

const Results = observer(function Results({ search }: { search: AccountSearch }) {
  const services = useServices();
  const { objects, recent } = search.sources;
  const { query, devices, programmes, isWaiting } = search;
  const { pages, kinds } = useEntries(services, search);
  const [shownPart, setShownPart] = useState({ query, count: pageSize });
  if (shownPart.query !== query) setShownPart({ query, count: pageSize });
  const { count } = shownPart;

  const open = (object: CloudObject) => {
    void recent.add(object.id);
    void showObject(services.navigator, object);
  };
  // The programmes follow once all devices are drawn.
  const objectSections = [
    { key: 'recent', title: translate('accountSearch.recent'), found: search.recent, limit: Infinity },
    { key: 'devices', title: translate('Devices'), found: devices, limit: count },
    { key: 'programmes', title: translate('Programms'), found: programmes, limit: count - devices.length },
  ]
    .filter(({ found }) => found.length > 0)
    .map((section) => ({ ...section, title: `${section.title} · ${section.found.length}` }));
  const titles = [
    ...objectSections.map(({ title }) => title),
    pages.length > 0 && translate('accountSearch.sections'),
    kinds.length > 0 && translate('accountSearch.categories'),
  ].filter(Boolean);
  const hasMore = devices.length + programmes.length > count;
  const isBusy = objects.isLoading || objects.isLoadingMore;
  const isEmpty = !titles.length && !isBusy && !isWaiting && !objects.failure;
  return (
    <>
      <LiveRegion>{isEmpty ? translate('accountSearch.empty') : titles.join(', ')}</LiveRegion>
      <ProgressLine isBusy={isBusy} />
      {!!objects.failure && (
        <div className={styles.error}>
          <ErrorBox text={translate('accountSearch.loadError')} onRetry={() => void objects.refresh()} />
        </div>
      )}
      {objectSections.map(
        ({ key, title, found, limit }) =>
          limit > 0 && (
            <ObjectLines key={key} isCompact>
              <Section title={title} look="card">
                {found.slice(0, limit).map((object) => (
                  <ResultRow key={object.id} search={search} object={object} onOpen={open} />
                ))}
              </Section>
            </ObjectLines>
          ),
      )}
      {hasMore ? (
        <ReachedEnd key={count} onReach={() => setShownPart({ query, count: count + pageSize })} />
      ) : (
        <>
          <Entries title={translate('accountSearch.sections')} entries={pages} />
          <Entries title={translate('accountSearch.categories')} entries={kinds} />
        </>
      )}
      {isEmpty && <EmptyState icon="search" title={translate('accountSearch.empty')} />}
    </>
  );
});

function Entries({ title, entries }: { title: string; entries: readonly AppEntry[] }): ReactNode {
  return (
    <Section title={title} look="card">
      {entries.map(({ key, title: name, subtitle, open }) => (
        <Row key={key} title={name} description={subtitle} onPress={open} id={`search.${key}`} />
      ))}
    </Section>
  );
}

/** The matching pages and kinds of objects. For an observer. */
function useEntries(services: Services, search: AccountSearch): { pages: AppEntry[]; kinds: AppEntry[] } {
  const { type, query, sources, isWaiting } = search;
  const [moreModule, setMoreModule] = useState<typeof More>();
  useEffect(() => {
    import('../more/searchableSections').then(setMoreModule, (failure) =>
      logLine(`search: "More" didn't come: ${failure}`),
    );
  }, []);
  if (type !== undefined || isWaiting) return { pages: [], kinds: [] };
  const pages = pageEntries(services, moreModule?.searchableSections(services) ?? []);
  if (!query.text) return { pages, kinds: [] };
  const openKind = (code: number, title: string) =>
    void services.navigator.push(SearchPage, { type: code, title, sources }, { title });
  return {
    pages: findEntries(pages, query.text),
    kinds: findEntries(kindEntries(services, search.types, openKind), query.text),
  };
}
