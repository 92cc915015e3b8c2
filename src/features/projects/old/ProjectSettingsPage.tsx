import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { hasMaps } from '../../../controls/map/mapStyle';
import MapView from '../../../controls/map/MapView';
import { AccessRow } from '../../../controls/old/AccessRow';
import { bind } from '../../../core/bound';
import type { NamedRecord } from '../../../core/lists/tables';
import { type OldProjectType, onGrid, onMap, onPicture } from '../../../core/projects/old/oldPlan';
import type { OldProject } from '../../../core/projects/old/oldProject';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Segments } from '../../../ui/choices/Segments';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { useServices } from '../../../ui/services';
import { ErrorBox } from '../../../ui/states/ErrorBox';
import { useFailureNotice } from '../../../ui/useFailureNotice';
import { OldDraft } from './oldDraft';
import { pictureAddress } from './pictureAddress';
import { removeProject } from './removeProject';
import styles from './settings.module.css';

interface ProjectSettingsPageProps {
  browser: ProjectBrowser;
  /** Undefined for a new project. */
  project?: OldProject;
  close: (saved?: Pick<NamedRecord, 'id' | 'name'>) => void;
}

/**
 * Creates or edits a project of the old cabinet. The two switches of an existing project take effect at once; "Back"
 * discards all other changes.
 */
export default observer(function ProjectSettingsPage({ browser, project, close }: ProjectSettingsPageProps) {
  const services = useServices();
  const { app, hub } = services;
  const [draft] = useState(() => new OldDraft(app, translate('New project'), project, hub.pictureUploads));
  const { plan, storedPlan, isBusy, error } = draft;
  useFailureNotice(
    () => draft.isBusy,
    () => draft.error && `${plan.name}: ${draft.error}`,
  );
  const losesDevices = plan.type === onMap && plan.objects.length > 0;
  const save = async () => {
    const savedProject = await draft.save();
    // After a failure too: the cloud may have created the project all the same.
    void browser.list.refresh();
    if (savedProject) close(savedProject);
  };
  const remove = async () => {
    if (await removeProject(services, browser, project!)) close();
  };
  const typeOptions: { value: OldProjectType; label: string }[] = [
    { value: onPicture, label: translate('Image') },
    ...(hasMaps || storedPlan.type === onMap ? [{ value: onMap, label: translate('Map') }] : []),
    { value: onGrid, label: translate('Board') },
  ];
  const action = (
    <Button
      kind="text"
      label={translate('Save')}
      isBusy={isBusy}
      isDisabled={!plan.name.trim()}
      onPress={() => void save()}
      id="editor.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={storedPlan.name} action={action} />}>
      <div className={styles.page} inert={isBusy}>
        {error && (
          <div className={styles.error}>
            <ErrorBox text={error} />
          </div>
        )}
        <div className={styles.kinds}>
          <Segments
            label={translate('project.kind')}
            options={typeOptions}
            value={plan.type}
            onChange={(type) => draft.change({ type })}
            id="project.kind"
          />
        </div>
        <Section look="card">
          <TextField
            look="row"
            label={translate('Project name')}
            value={plan.name}
            onChange={(name) => draft.change({ name })}
            autoComplete="off"
            enterKeyHint="done"
            onEnter={(input) => input.blur()}
            id="project.name"
          />
          {plan.type !== onMap && (
            <SwitchRow
              title={translate('Object names')}
              bound={bind(
                () => (project?.plan ?? draft.plan).showsNames,
                (showsNames) => (project ? project.showNames(showsNames) : draft.change({ showsNames })),
              )}
              id="project.names"
            />
          )}
          {project?.plan?.isMain ? (
            <Row title={<span className={styles.isMain}>{translate('Main project')}</span>} id="project.isMain" />
          ) : (
            <SwitchRow
              title={translate('Main project')}
              bound={bind(
                () => (project?.plan ?? draft.plan).isMain,
                (isMain) => (project ? void project.makeMain() : draft.change({ isMain })),
              )}
              id="project.main"
            />
          )}
          {project && (
            <AccessRow
              target={{
                projectId: project.id,
                isOwn: true,
                objects: project.objects.flatMap(({ holder }) => holder?.record ?? []),
              }}
            />
          )}
        </Section>
        {losesDevices && <p className={styles.hint}>{translate('project.mapHint')}</p>}
        {plan.type === onPicture && <Picture draft={draft} />}
        {plan.type === onMap && hasMaps && <MapSection draft={draft} />}
        {plan.type === onGrid && <div className={styles.grid} />}
        {project && (
          <Section look="card">
            <Row title={translate('Remove')} isDestructive hidesChevron onPress={remove} id="project.remove" />
          </Section>
        )}
      </div>
    </PageFrame>
  );
});

const Picture = observer(function Picture({ draft }: { draft: OldDraft }) {
  const { platform, access } = useApp();
  const { newPicture, plan } = draft;
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    if (!newPicture) return undefined;
    const url = URL.createObjectURL(newPicture);
    setAddress(url);
    return () => {
      URL.revokeObjectURL(url);
      setAddress(undefined);
    };
  }, [newPicture]);
  const pictureSource = address ?? (plan.picture.src && pictureAddress(access.address, plan.picture.src));
  const choosePicture = async () => {
    const picture = await platform.pickFile('image/*');
    if (picture) draft.setPicture(picture);
  };
  return (
    <Section look="card">
      {pictureSource && <img className={styles.picture} src={pictureSource} alt="" />}
      <Row
        title={translate('Set image')}
        isAction
        onPress={() => void choosePicture()}
        hidesChevron
        id="project.image"
      />
    </Section>
  );
});

/** Sets the part of the map that the project shows when it opens. */
const MapSection = observer(function MapSection({ draft }: { draft: OldDraft }) {
  // Until the user has chosen a place, the map shows the whole world.
  const [centre] = useState(draft.plan.centre ?? { lat: 0, lng: 0, zoom: 1 });
  return (
    <div className={styles.map}>
      <MapView
        centre={{ latitude: centre.lat, longitude: centre.lng }}
        zoom={centre.zoom}
        onMoved={({ latitude, longitude }, zoom) =>
          draft.change({ centre: { lat: latitude, lng: longitude, zoom: Math.round(zoom) } })
        }
      />
    </div>
  );
});
