import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import type { BoilerChoice } from '../../core/model/boilerReference';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { OptionRow } from '../../ui/rows/OptionRow';
import { Row } from '../../ui/rows/Row';
import { RowFrame } from '../../ui/rows/RowFrame';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { RetryButton } from '../../ui/states/RetryButton';
import styles from '../settings.module.css';
import { showFailure } from '../showFailure';
import { useRequest } from '../useRequest';
import { BoilerChooser } from './boilerChooser';
import type { KindProps } from './kind';

const wildcardTexts: Readonly<Record<string, string>> = {
  all_brands: 'app.boilerAllBrands',
  all_models: 'app.boilerAllModels',
};

/** The choice of the boiler that an adapter controls. */
export default observer(function BoilerSetting(props: KindProps<'boiler-model'>) {
  const { object, control, title, isDisabled, whyNot } = props;
  const request = useRequest(props.request);
  const navigator = useNavigator();
  const { notices } = useApp();
  const chooser = useHolder(
    () => new BoilerChooser(object, control.command, () => request('references/boilers', 'GET')),
  );

  const save = async (choice: BoilerChoice | undefined) => {
    if (!choice) return;
    const isConfirmed = !chooser.needsOtherProtocol(choice) || (await confirmProtocol(navigator, choice.protocol.name));
    if (!isConfirmed) return chooser.dropChoice();
    try {
      await chooser.save(choice);
    } catch (failure) {
      chooser.dropChoice();
      showFailure(notices, failure);
    }
  };

  const { reference, brands, models, protocols, shownChoice, isBusy, hasFailed } = chooser;
  if (reference.state === 'failed')
    return (
      <Row
        title={title}
        description={translate('Boiler catalog load failed')}
        trailing={<RetryButton kind="pill" onRetry={() => void reference.load()} />}
      />
    );
  if (!reference.value) return <Row title={title} below={<ProgressLine isBusy />} />;
  if (!brands.length)
    return <Row title={title} description={catalogText('settings.list.boilerBrandModelUnavailable')} />;

  const bindChoice = <T,>(value: T | undefined, set: (value: T) => void, isOpen = true): Bound<T> => ({
    value,
    isBusy,
    hasFailed,
    isEnabled: isOpen && !isBusy && !isDisabled && object.isControllable,
    whyNot,
    set,
  });
  const options = (groups: readonly { key: string; name: string }[]) =>
    groups.map(({ key, name }) => ({
      value: key,
      label: Object.hasOwn(wildcardTexts, key) ? catalogText(wildcardTexts[key]!) : name,
    }));
  return (
    <div className={styles.rows}>
      <RowFrame title={title} />
      <OptionRow
        title={catalogText('settings.list.boilerBrand')}
        bound={bindChoice(shownChoice.brand, (brand) => chooser.pickBrand(brand))}
        options={options(brands)}
        optionId="editor.option"
      />
      <OptionRow
        title={catalogText('settings.list.boilerModel')}
        bound={bindChoice(shownChoice.model, (model) => void save(chooser.pickModel(model)), !!shownChoice.brand)}
        options={options(models)}
        optionId="editor.option"
      />
      {protocols.length > 1 && (
        <OptionRow
          title={catalogText('settings.list.boilerProtocol')}
          bound={bindChoice(shownChoice.protocol, (protocol) => void save(chooser.pickProtocol(protocol)))}
          options={protocols.map(({ protocol }) => ({ value: protocol.id, label: protocol.name }))}
          optionId="editor.option"
        />
      )}
    </div>
  );
});

/** Asks before the adapter is switched to another protocol. */
async function confirmProtocol(navigator: AppNavigator, protocol: string): Promise<boolean> {
  const answer = await showAlert(navigator, {
    title: catalogText('settings.list.boilerProtocolChange'),
    text: catalogText('settings.list.boilerProtocolChangeText', { protocol }),
    actions: [
      { id: 'cancel', label: catalogText('global.cancel') },
      { id: 'change', label: catalogText('settings.list.boilerProtocolChangeConfirm'), isDestructive: true },
    ],
  });
  return answer === 'change';
}
