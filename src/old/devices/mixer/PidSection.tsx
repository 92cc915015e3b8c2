import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { showActions } from '../../../ui/dialogs/showActions';
import { type NumberRange, writeDecimal } from '../../../ui/fields/number';
import { pickNumber } from '../../../ui/fields/pickNumber';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { mixerSetting } from './setting';

/** The PID coefficients of a mixer. `decimals` applies to the first one. */
export const PidSection = observer(function PidSection({ holder, decimals }: HolderProps & { decimals?: number }) {
  const { app, navigator } = useServices();
  const resetCoefficients = async () => {
    const chosenAction = await showActions(navigator, {
      title: translate('Установить коэффициенты на заводские настройки?'),
      actions: [{ id: 'reset', label: translate('Установить') }],
      cancelLabel: translate('Cancel'),
    });
    if (chosenAction && (await holder.change({}, 'set_mixer', { config_pid: 'default' })))
      app.notices.show({ title: translate('Command sended'), tone: 'success' });
  };
  const coefficientRow = (name: string, title: string, text: string, range: NumberRange) => {
    const bound = bindDevice(holder, { ...mixerSetting(`pid.${name}`), type: 'number' });
    const { value } = bound;
    return (
      <PickerRow
        title={title}
        help={{ title, text }}
        value={value === undefined ? '--' : writeDecimal(value, 3)}
        bound={bound}
        pick={() => pickNumber(navigator, { ...range, title, value })}
        needsConnection
        id={`mixer.${name}`}
      />
    );
  };
  return (
    <Section title={translate('PID adjuster')} look="card">
      {coefficientRow('xp', translate('Полоса пропорциональности Xp'), translate('pid.xp'), {
        min: 0,
        max: 100_000,
        step: 1,
        decimals,
      })}
      {coefficientRow('ti', translate('Интегральная постоянная Ti'), translate('pid.ti'), {
        min: 0,
        max: 10_000,
        step: 0.01,
      })}
      {coefficientRow('td', translate('Дифференциальная постоянная Td'), translate('pid.td'), {
        min: 0,
        max: 10_000,
        step: 1,
        decimals: 2,
      })}
      <Row
        title={translate('Default PID coefficients')}
        isAction
        help={{
          title: translate('Установка коэффициентов на заводские настройки'),
          text: translate('pid.factory'),
        }}
        needsConnection
        hidesChevron
        onPress={() => void resetCoefficients()}
        id="mixer.factoryPid"
      />
    </Section>
  );
});
