import { observer } from 'mobx-react-lite';
import { objectStatus } from '../../core/catalog/binding/status';
import { relatedObject } from '../../core/catalog/binding/values';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import styles from '../settings.module.css';
import { ChooseRow, ChosenObject, RemoveButton } from './ChosenObject';
import { bindSetting, type KindProps } from './kind';
import { useChoice } from './useChoice';

/** A setting that refers to one object. */
export default observer(function ObjectSetting(props: KindProps<'object'>) {
  const { object, control, title } = props;
  const bound = bindSetting(props, control);
  const { chooseObjects, findObject } = useChoice(props);
  const navigator = useNavigator();
  const id = bound.number || undefined;
  const inversionText = inversionOf(object, control.path);
  const chooseObject = async () => {
    const [chosen] = await chooseObjects();
    if (chosen !== undefined) bound.set(chosen);
  };
  const remove = () => {
    // A second tap would choose another object.
    navigator.countContentChange();
    bound.set(null);
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed} label={title}>
      <Row title={title} isDisabled={!bound.isEnabled} />
      {id === undefined ? (
        <p className={styles.none}>—</p>
      ) : (
        <ChosenObject id={id} owner={object} object={findObject(id)} />
      )}
      <ChooseRow
        label={translate(id === undefined ? 'Select device' : 'Select another')}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void chooseObject()}
        removeButton={
          id !== undefined && (
            <RemoveButton id={id} object={findObject(id)} isEnabled={bound.isEnabled} onRemove={remove} />
          )
        }
      />
      {inversionText && <p className={styles.under}>{`⇄ ${inversionText}`}</p>}
    </CommandOutline>
  );
});

const deviceTexts: Readonly<Record<string, string>> = {
  'settings.boiler_device.id': 'app.inversionBoiler',
  'settings.pump_device.id': 'app.inversionPump',
};
const relayStateTexts: Readonly<Record<number, string>> = { 5: 'app.inversionRelayOn', 6: 'app.inversionRelayOff' };

/** The effect of an inverted relay's state on the device that it switches. */
export function inversionOf(object: CloudObject, path: string): string | undefined {
  const device = Object.hasOwn(deviceTexts, path) && deviceTexts[path];
  if (!device || object.valueAt(path.replace(/\.id$/, '.inversion')) !== true) return undefined;
  const relay = relatedObject(object, Number(object.valueAt(path)));
  const state = relay && relayStateTexts[objectStatus(relay).code ?? -1];
  return state && catalogText(state, { device: catalogText(device) });
}
