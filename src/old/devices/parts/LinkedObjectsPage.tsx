import { observer } from 'mobx-react-lite';
import { RecordRow } from '../../../controls/old/RecordRow';
import { refusalText } from '../../../core/api/showRefusal';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { confirm } from '../../../ui/frames/confirm';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { SwipeRow } from '../../../ui/lists/SwipeRow';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import styles from './LinkedObjectsPage.module.css';

interface LinkedObjectsPageProps {
  title: string;
  /** A function, so that the page can observe what it reads. */
  items: () => readonly ObjectRecord[];
  /** Without it, there is no "Add" button. */
  onAdd?: () => void;
  /** Called after the user has confirmed the removal. */
  onRemove: (record: ObjectRecord) => Promise<void> | void;
  onPress?: (record: ObjectRecord) => void;
  hint?: string;
  /** The word for an object in the question whether to remove it. */
  noun?: string;
  refresh?: () => Promise<void>;
}

/** A list of linked objects, which can be added by a button and removed by a swipe. */
export default observer(function LinkedObjectsPage(props: LinkedObjectsPageProps) {
  const { title, items, onAdd, onRemove, onPress, hint, noun, refresh = async () => {} } = props;
  const navigator = useNavigator();
  const records = items();

  const remove = (record: ObjectRecord) =>
    void confirm(navigator, {
      title: noun ? `${translate('Remove')} ${noun}?` : translate('Remove device?'),
      message: record.name,
      confirmText: translate('Remove'),
      isDestructive: true,
      id: 'linked.remove',
      run: async () => onRemove(record),
      errorText: refusalText,
    });
  const add = <Button kind="text" label={translate('Add')} onPress={onAdd} id="linked.add" />;
  return (
    <PageFrame bar={<TitleBar title={title} action={onAdd && add} />}>
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          {hint && <p className={styles.hint}>{hint}</p>}
          {!records.length && <p className={styles.empty}>{translate('No suitable object')}</p>}
          {records.length > 0 && (
            <Section look="card">
              {records.map((record) => (
                <SwipeRow
                  key={record.id}
                  actions={[
                    {
                      label: translate('Remove'),
                      icon: 'qelvo-icon-trash-can',
                      isDestructive: true,
                      onPress: () => remove(record),
                      id: `object.${record.id}.remove`,
                    },
                  ]}
                >
                  <RecordRow record={record} onPress={onPress && (() => onPress(record))} />
                </SwipeRow>
              ))}
            </Section>
          )}
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});
