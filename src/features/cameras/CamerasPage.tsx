import { observer } from 'mobx-react-lite';
import { commandFailureText } from '../../core/objects/commandResults';
import { SavedCameras } from '../../core/settings/cameras';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { confirm } from '../../ui/frames/confirm';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { SwipeRow } from '../../ui/lists/SwipeRow';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { CameraList, type ListedCamera } from './cameraList';
import styles from './cameras.module.css';

const AddCameraPage = lazy(() => import('./AddCameraPage'));

/** The user's video cameras. A tap opens a camera's live picture. */
export default observer(function CamerasPage() {
  const { admin, platform, session, pushes, notices } = useApp();
  const navigator = useNavigator();
  const login = () => session.account?.email ?? '';
  const list = useHolder(
    () =>
      new CameraList(
        new SavedCameras(platform.preferences, platform.secureStore),
        platform.cameras,
        () => ({ login: login(), pushToken: pushes.id ?? '' }),
        session.isOwn,
        // A camera that an administrator adds in a user's account is removed after the visit, like a guest's.
        () => (admin.isSignedIn ? '' : login()),
      ),
  );
  const { cameras, savedCameras, serviceCameras } = list;
  const states = [savedCameras.state, serviceCameras.state];
  const isLoading = states.includes('loading');

  const show = async (camera: ListedCamera) => {
    if (!(await list.show(camera))) notices.show({ title: translate('camera.notShown', camera.name), tone: 'error' });
  };
  const remove = ({ uid = '', name }: ListedCamera) =>
    confirm(navigator, {
      title: translate('camera.remove', name),
      confirmText: translate('Delete'),
      isDestructive: true,
      id: 'camera.remove',
      run: () => list.remove(uid),
      errorText: commandFailureText,
    });
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('Cameras')}
          action={
            <Button
              kind="round"
              icon="plus"
              label={translate('camera.add')}
              onPress={() => void navigator.push(AddCameraPage, { list })}
              id="cameras.add"
            />
          }
        />
      }
    >
      <PullToRefresh onRefresh={() => list.load()}>
        <div className={styles.page}>
          {[savedCameras, serviceCameras].map(
            (loading, at) =>
              loading.state === 'failed' && (
                <div key={at} className={styles.note}>
                  <ErrorBox text={commandFailureText(loading.error)} onRetry={() => void loading.load()} />
                </div>
              ),
          )}
          {cameras.length > 0 && (
            <Section look="card">
              {cameras.map((camera, at) => (
                <CameraRow
                  key={camera.uid ?? at}
                  camera={camera}
                  onShow={() => show(camera)}
                  onRemove={() => void remove(camera)}
                />
              ))}
            </Section>
          )}
          {isLoading && <ProgressLine isBusy />}
          {!cameras.length && !isLoading && !states.includes('failed') && (
            <EmptyState
              icon="assets/icons/settings_cameras.svg"
              title={translate('camera.none')}
              hint={translate('camera.noneHint')}
            />
          )}
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});

interface CameraRowProps {
  camera: ListedCamera;
  onShow: () => Promise<void>;
  onRemove: () => void;
}

/** Only cameras added on this phone can be removed. */
const CameraRow = observer(function CameraRow({
  camera: { uid, name, isOwn, isOnline },
  onShow,
  onRemove,
}: CameraRowProps) {
  const row = (
    <Row
      title={name}
      leading="assets/icons/settings_cameras.svg"
      value={isOnline === undefined ? undefined : translate(isOnline ? 'camera.online' : 'camera.offline')}
      onPress={onShow}
      id={`camera.${uid}`}
    />
  );
  if (!isOwn || uid === undefined) return row;
  const removal = {
    label: translate('Delete'),
    icon: 'qelvo-icon-trash-can',
    isDestructive: true,
    onPress: onRemove,
    id: `camera.${uid}.remove`,
  };
  return <SwipeRow actions={[removal]}>{row}</SwipeRow>;
});
