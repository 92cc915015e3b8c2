import { observer } from 'mobx-react-lite';
import { refusalText } from '../../core/api/showRefusal';
import { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { type AccessTarget, accessText } from '../../core/model/old/trustedUser';
import { translate } from '../../core/texts/translate';
import { confirmInSheet } from '../../ui/dialogs/confirmInDialog';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './trustedUsers.module.css';

const allRights = 'rwx';

interface ReceivedAccessProps {
  target: AccessTarget;
  onRefused: () => void;
}

/** Shows who shares an object or project with the user, and with which rights; lets the user give it back. */
export const ReceivedAccess = observer(function ReceivedAccess({ target, onRefused }: ReceivedAccessProps) {
  const { app, hub, navigator } = useServices();
  const record = target instanceof ObjectRecord ? target : undefined;
  // Projects are always shared with all rights.
  const security = record ? (record.security ?? '') : allRights;
  const rights = security === allRights ? translate('Full access') : accessText(security);

  const refuse = async () => {
    const hasRefused = await confirmInSheet(navigator, {
      title: translate('Refuse access?'),
      confirmText: translate('Refuse'),
      isDestructive: true,
      id: 'access.refuse',
      run: async () => {
        if (target instanceof ObjectRecord) await hub.removal.deleteObject(target);
        else await app.oldCabinet.projects.delete(target.projectId, true);
      },
      errorText: refusalText,
    });
    if (hasRefused) onRefused();
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Access')} />}>
      <div className={styles.page}>
        <p className={styles.hint}>{translate('Это оборудование принадлежит другому пользователю:')}</p>
        <Section look="card">
          <Row title={translate('Owner: ')} value={<b>{record?.ownerEmail}</b>} />
          {(!record || record.ownerName) && (
            <Row title={translate('Owner name: ')} value={<b>{record?.ownerName}</b>} />
          )}
          <Row title={translate('Your access rights: ')} value={<b>{rights}</b>} />
        </Section>
        <Section look="card">
          <Row title={translate('Refuse access')} isDestructive hidesChevron onPress={refuse} id="access.refuse" />
        </Section>
      </div>
    </PageFrame>
  );
});
