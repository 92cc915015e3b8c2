import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';

const RecordJournalPage = lazy(() => import('../../../features/journals/old/RecordJournalPage'));

/** The link to an object's journal. */
export const JournalSection = observer(function JournalSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  return (
    <Section look="card">
      <Row
        title={translate('Journal')}
        onPress={() => void navigator.push(RecordJournalPage, { holder })}
        id="object.journal"
      />
    </Section>
  );
});
