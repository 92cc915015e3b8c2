import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Switch } from 'react-aria-components/Switch';
import { isControllerOffline } from '../../controls/isControllerOffline';
import { ObjectLine } from '../../controls/ObjectLine';
import { powerControl } from '../../controls/PowerSwitch';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import { objectStatus } from '../../core/catalog/binding/status';
import type { ToggleControl } from '../../core/catalog/controls';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { Spinner } from '../../ui/basics/Spinner';
import { Icon } from '../../ui/icons/Icon';
import { useTaskRunner } from '../../ui/useTaskRunner';
import type { AccountSearch } from './accountSearch';
import styles from './search.module.css';

interface ResultRowProps {
  search: AccountSearch;
  object: CloudObject;
  onOpen: (object: CloudObject) => void;
}

/** An object that was found. One with a switch accepts commands. */
export const ResultRow = observer(function ResultRow({ search, object, onOpen }: ResultRowProps) {
  const { objects } = search.sources;
  const { isBusy, error, run } = useTaskRunner(commandFailureText, object.name);
  // Computed, so that an update of a controller doesn't redraw all its objects.
  const location = computed(() => search.locationText(object)).get();
  const control = powerControl(object);
  useEffect(() => {
    if (control) objects.openObject(object);
  }, [objects, object, control]);
  return (
    <div data-stale={isControllerOffline(object) || undefined} data-testid={`search.result.${object.id}`}>
      <ObjectLine
        object={object}
        details={location}
        onPress={onOpen}
        trailing={
          control ? (
            <ResultSwitch object={object} control={control} isBusy={isBusy} run={run} />
          ) : (
            <span className={styles.chevron}>
              <Icon name="forward" size={20} />
            </span>
          )
        }
      />
      {error && (
        <p className={styles.failure} role="alert">
          {error}
        </p>
      )}
    </div>
  );
});

interface ResultSwitchProps {
  object: CloudObject;
  control: ToggleControl;
  isBusy: boolean;
  run: (work: () => Promise<unknown>) => Promise<void>;
}

const ResultSwitch = observer(function ResultSwitch({ object, control, isBusy, run }: ResultSwitchProps) {
  const binding = bindControl(object, control);
  const isPossible = binding.isEnabled && objectStatus(object).name !== 'noConnection';
  return (
    <span className={styles.end}>
      {isBusy || binding.isBusy ? (
        <Spinner size={20} />
      ) : (
        <Switch
          className={styles.switch!}
          aria-label={object.name}
          isSelected={binding.value ?? false}
          isDisabled={!isPossible}
          onChange={(isOn) => void run(() => binding.send(isOn))}
          data-testid={`search.result.${object.id}.switch`}
        >
          <span className={styles.track} />
        </Switch>
      )}
    </span>
  );
});
