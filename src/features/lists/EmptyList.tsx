import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { EmptyState } from '../../ui/states/EmptyState';
import type { AccountList } from './accountList';
import styles from './lists.module.css';
import type { Mark } from './listState';
import { useAdding } from './useAdding';

/** Says why the list is empty. */
export const EmptyList = ({ list }: { list: AccountList }) => (
  <div className={styles.none}>
    <Reason list={list} />
  </div>
);

const kindIcons = { devices: 'qci-equipment', programs: 'qci-programs' };

const Reason = observer(function Reason({ list: { kind, state, isFiltered } }: { list: AccountList }) {
  if (isFiltered) return <EmptyState icon={kindIcons[kind]} title={translate('lists.empty')} />;
  return state.mark ? <NothingMarked kind={kind} mark={state.mark} /> : <NothingAdded kind={kind} />;
});

function NothingMarked({ kind, mark }: Pick<AccountList, 'kind'> & { mark: Mark }) {
  const objects = kind === 'devices' ? 'Devices' : 'Programs';
  const byMark = {
    attention: ['qelvo-icon-circle-check', 'app.emptyAttention', `app.emptyAttention${objects}`],
    favorite: ['qci-favorite', 'app.emptyFavorite', 'app.emptyFavoriteHint'],
    hidden: ['qci-hidden', `app.emptyHidden${objects}`, 'app.emptyHiddenHint'],
  } as const;
  const [icon, title, hint] = byMark[mark];
  return <EmptyState icon={icon} title={catalogText(title)} hint={catalogText(hint)} />;
}

/** Offers to add the first controller or programme. */
const NothingAdded = observer(function NothingAdded({ kind }: Pick<AccountList, 'kind'>) {
  const isDevices = kind === 'devices';
  const adding = useAdding(isDevices ? 'system' : 'programme');
  const action = isDevices
    ? { ...adding, label: translate('Add system'), id: 'lists.empty.addSystem' }
    : { ...adding, label: catalogText('app.programAdd'), id: 'lists.empty.addProgram' };
  return (
    <EmptyState
      icon={kindIcons[kind]}
      title={translate('lists.empty')}
      hint={translate(isDevices ? 'lists.emptyDevicesHint' : 'lists.emptyProgramsHint')}
      action={action}
    />
  );
});
