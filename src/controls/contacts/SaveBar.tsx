import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import styles from './contacts.module.css';
import type { ContactsDraft } from './contactsDraft';

/** Saves or discards the changed contacts, and says why they can't be saved. */
export const SaveBar = observer(function SaveBar({ draft }: { draft: ContactsDraft }) {
  return (
    <div className={styles.saveBar}>
      {draft.error && <p role="alert">{draft.error}</p>}
      {draft.hasProblem && <p role="alert">{translate('Проверьте номера телефонов в контактах')}</p>}
      <Button
        label={catalogText('app.save')}
        isBusy={draft.isBusy || draft.isWaiting}
        isDisabled={!draft.canSave}
        onPress={() => void draft.save()}
        id="contacts.save"
      />
      {draft.isChanged && (
        <Button
          kind="plain"
          label={catalogText('app.discardChanges')}
          isDisabled={!draft.isEditable}
          onPress={() => draft.discard()}
        />
      )}
    </div>
  );
});
