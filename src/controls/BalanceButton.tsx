import { observer } from 'mobx-react-lite';
import { objectStatus } from '../core/catalog/binding/status';
import type { Notices } from '../core/notices';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';
import { useApp } from '../ui/appContext';
import { Button } from '../ui/basics/Button';
import { runCommand } from './runCommand';

const refreshBalanceCommand = 16;
export const balanceKey = 'balance.refresh';

export const refreshBalance = (object: CloudObject, notices: Notices) =>
  runCommand(object, notices, refreshBalanceCommand, balanceKey);

/** Makes a controller query the balance of its SIM card. */
export const BalanceButton = observer(function BalanceButton({ object }: { object: CloudObject }) {
  const { notices } = useApp();
  const isPossible = object.isControllable && objectStatus(object).name !== 'noConnection';
  return (
    <Button
      kind="pill"
      label={catalogText('app.balanceRefresh')}
      isBusy={object.isPathPending(balanceKey)}
      isDisabled={!isPossible}
      onPress={() => void refreshBalance(object, notices)}
      id="object.balance-refresh"
    />
  );
});
