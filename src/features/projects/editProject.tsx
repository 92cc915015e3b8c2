import { observer } from 'mobx-react-lite';
import { Button as Pressable } from 'react-aria-components/Button';
import { flushSync } from 'react-dom';
import { hasMaps } from '../../controls/map/mapStyle';
import { PlaceField } from '../../controls/map/PlaceField';
import { bind } from '../../core/bound';
import type { ProjectBoard } from '../../core/projects/projectBoard';
import { Projects } from '../../core/projects/projects';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Segments } from '../../ui/choices/Segments';
import { pickColour } from '../../ui/colours/pickColour';
import { Swatch } from '../../ui/colours/Swatch';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import { TextField } from '../../ui/fields/TextField';
import { useNavigator } from '../../ui/navigation/page';
import { OptionRow } from '../../ui/rows/OptionRow';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import type { Services } from '../../ui/services';
import { useFailureNotice } from '../../ui/useFailureNotice';
import { projectTypes, ProjectDraft } from './projectDraft';
import styles from './projects.module.css';

/**
 * Edits a project, or creates one. Resolves with its id once the cloud has saved everything.
 * @param onTried called after each attempt, even if the user has left meanwhile
 */
export function editProject(
  { app, hub, navigator }: Services,
  board?: ProjectBoard,
  onTried?: () => void,
): Promise<number | undefined> {
  const draft = new ProjectDraft(new Projects(app.newCabinet, hub.pictureUploads), app.foreground, board);
  return decide(navigator, (ask) =>
    ask<number>({
      title: catalogText(`controllers.projects.${board ? 'projectSettings' : 'createProject'}`),
      content: (step) => (
        <WideStep>
          <ProjectForm draft={draft} onTried={onTried} onSaved={step.answer} />
        </WideStep>
      ),
    }),
  );
}

interface ProjectFormProps {
  draft: ProjectDraft;
  onTried?: () => void;
  onSaved: (id: number) => void;
}

const ProjectForm = observer(function ProjectForm({ draft, onTried, onSaved }: ProjectFormProps) {
  const { name, isNew, hasPlan, isBusy, error } = draft;
  useFailureNotice(
    () => draft.isBusy,
    () => draft.error,
  );
  const save = async (form: HTMLFormElement) => {
    // Commits a text that is still being typed.
    flushSync(() => (document.activeElement as HTMLElement | null)?.blur());
    const invalidField = form.querySelector<HTMLElement>('[aria-invalid="true"]');
    if (invalidField) return invalidField.focus();
    const id = await draft.save();
    onTried?.();
    if (id !== undefined) onSaved(id);
  };
  return (
    <form
      className={styles.form}
      inert={isBusy}
      onSubmit={(event) => {
        event.preventDefault();
        void save(event.currentTarget);
      }}
    >
      <Section look="card">
        <TextField
          look="row"
          label={catalogText('global.objectName')}
          value={name}
          onChange={(text) => draft.change({ name: text })}
          autoComplete="off"
          enterKeyHint="done"
          onEnter={(input) => input.blur()}
          id="project.name"
        />
        {hasMaps && (
          <div className={styles.kind}>
            <Segments
              label={translate('project.kind')}
              options={[
                { value: projectTypes.picture, label: translate('project.kind.picture') },
                { value: projectTypes.map, label: translate('project.kind.map') },
              ]}
              value={hasPlan ? projectTypes.picture : projectTypes.map}
              onChange={(type) => draft.change({ type })}
              id="project.kind"
            />
          </div>
        )}
        {!isNew && (
          <SwitchRow
            title={translate('Object names')}
            bound={bind(
              () => draft.showsNames,
              (showsNames) => draft.change({ showsNames }),
            )}
            id="project.names"
          />
        )}
      </Section>
      {!isNew && (hasPlan ? <Background draft={draft} /> : <MapLook draft={draft} />)}
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      <div className={styles.save}>
        <Button label={translate('Save')} isSubmit isBusy={isBusy} isDisabled={!name.trim()} id="project.save" />
      </div>
    </form>
  );
});

/** The picture of the plan, and the colour that replaces it. */
const Background = observer(function Background({ draft }: { draft: ProjectDraft }) {
  const { platform } = useApp();
  const navigator = useNavigator();
  const { hasPicture, newPicture, hasColour, colour, isColourValid } = draft;
  const choosePicture = async () => {
    const picture = await platform.pickFile('image/*');
    if (picture) draft.setPicture(picture);
  };
  const chooseColour = async () => {
    const title = translate('project.colour');
    const digits = await pickColour(navigator, { title, value: colour.slice(1), palette: 'grid' });
    if (digits) draft.change({ colour: `#${digits}` });
  };
  return (
    <Section look="card" title={translate('project.plan')}>
      <Row
        leading="qci-photo-camera"
        title={translate(hasPicture ? 'project.replaceImage' : 'Set image')}
        value={newPicture?.name}
        onPress={() => void choosePicture()}
        id="project.image"
      />
      {hasPicture && (
        <Row
          leading="qelvo-icon-trash-can"
          title={translate('project.removeImage')}
          onPress={() => draft.setPicture(undefined)}
          hidesChevron
          id="project.image.remove"
        />
      )}
      <SwitchRow
        title={translate('project.hasColour')}
        description={translate('project.colourHint')}
        bound={bind(
          () => hasColour,
          (isOn) => draft.change({ hasColour: isOn }),
        )}
        id="project.hasColour"
      />
      {hasColour && (
        <TextField
          look="row"
          label={translate('project.colour')}
          value={colour}
          onChange={(text) => draft.change({ colour: text })}
          error={isColourValid ? undefined : '#RRGGBB'}
          autoComplete="off"
          trailing={
            <Pressable
              className={styles.swatch!}
              aria-label={translate('project.colour')}
              onPress={() => void chooseColour()}
              data-testid="project.colour.pick"
            >
              <Swatch colour={isColourValid ? colour : '#FFFFFF'} size={28} />
            </Pressable>
          }
          id="project.colour"
        />
      )}
    </Section>
  );
});

const MapLook = observer(function MapLook({ draft }: { draft: ProjectDraft }) {
  return (
    <Section look="card" title={translate('project.map')}>
      <OptionRow
        title={translate('project.mapLook')}
        options={[1, 2, 3].map((contrast) => ({ value: contrast, label: translate(`project.mapLook.${contrast}`) }))}
        bound={bind(
          () => draft.contrast,
          (contrast) => draft.change({ contrast }),
        )}
        id="project.contrast"
      />
      <PlaceField
        look="row"
        label={catalogText('app.mapCoordinates')}
        bound={bind(
          () => draft.centre,
          (newCentre) => draft.change({ newCentre }),
        )}
        id="project.centre"
      />
    </Section>
  );
});
