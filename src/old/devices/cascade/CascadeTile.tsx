import { observer } from 'mobx-react-lite';
import { degrees } from '../../../controls/old/degrees';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { codeColour } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { Facts } from '../parts/Facts';
import { StateBox } from '../parts/StateBox';

const CascadePage = lazy(() => import('./CascadePage'));

/** The state of the cascade of a controller's boilers, with a link to its settings. */
export const CascadeTile = observer(function CascadeTile({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { theme } = useApp();
  const { json } = holder.record;
  const count = readJsonPath(['config', 'wrapper_global_control_state', 'amount_circuits_in_cascade'], json, 'integer');
  const temperature = (key: string) => degrees(readJsonPath(['state', key], json, 'number')) ?? '--';
  const atSeparator = translate('теплоноситель по датчикам гидрострелки');
  return (
    <Section title={translate('Cascade')} look="card">
      {count === 0 ? (
        <Row title={translate('В каскаде нет ни одного контура')} />
      ) : (
        <>
          <StateBox
            state={readJsonPath(['lk', 'cascade_state_name'], json, 'text') ?? ''}
            colour={codeColour(readJsonPath(['lk', 'cascade_state'], json, 'integer'), theme.isDark, 'heating')}
          />
          <Facts
            facts={[
              { label: `${translate('Цель')}: ${atSeparator}`, value: temperature('value') },
              { label: `${translate('Факт.')}: ${atSeparator}`, value: temperature('aim_value') },
              { label: translate('Street'), value: temperature('out_value') },
            ]}
          />
        </>
      )}
      <Row
        leading="assets/icons/prog/icon_prog_multi_heating.svg"
        title={translate('Настройки каскада')}
        onPress={() => void navigator.push(CascadePage, { holder })}
        id="cascade.settings"
      />
    </Section>
  );
});
