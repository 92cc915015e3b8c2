import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { degrees } from '../../../controls/old/degrees';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { codeColour } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Icon } from '../../../ui/icons/Icon';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { Section } from '../../../ui/rows/Section';
import { Facts } from '../parts/Facts';
import { StateBox } from '../parts/StateBox';
import styles from './CascadeTile.module.css';

const CascadePage = lazy(() => import('./CascadePage'));

/** The state of the cascade of a controller's boilers, with a link to its settings. */
export const CascadeTile = observer(function CascadeTile({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { theme } = useApp();
  const { json } = holder.record;
  const count = readJsonPath(['config', 'wrapper_global_control_state', 'amount_circuits_in_cascade'], json, 'integer');
  const temperature = (key: string) => degrees(readJsonPath(['state', key], json, 'number')) ?? '--';
  return (
    <Section title={translate('Cascade')} look="card">
      {count === 0 ? (
        <p className={styles.empty}>{translate('В каскаде нет ни одного контура')}</p>
      ) : (
        <>
          <StateBox
            state={readJsonPath(['lk', 'cascade_state_name'], json, 'text') ?? ''}
            colour={codeColour(readJsonPath(['lk', 'cascade_state'], json, 'integer'), theme.isDark, 'heating')}
          />
          <Facts
            facts={[
              {
                label: translate('Цель'),
                caption: translate('Теплоноситель по датчикам гидрострелки'),
                value: temperature('value'),
              },
              {
                label: translate('Факт.'),
                caption: translate('Теплоноситель по датчикам гидрострелки'),
                value: temperature('aim_value'),
              },
              { label: translate('Street'), value: temperature('out_value') },
            ]}
          />
        </>
      )}
      <Button
        className={styles.settings!}
        onPress={() => void navigator.push(CascadePage, { holder })}
        data-testid="cascade.settings"
      >
        <Icon name="assets/icons/prog/icon_prog_multi_heating.svg" size={25} />
        {translate('Настройки каскада')}
      </Button>
    </Section>
  );
});
