import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';

const HealthPage = lazy(() => import('../health/HealthPage'));

/** Opens the page of devices whose connection or battery needs attention. */
export function HealthButton() {
  const navigator = useNavigator();
  const label = catalogText('app.healthTitle');
  return (
    <Button
      kind="round"
      icon="qelvo-icon-signal-stream"
      label={label}
      onPress={() => void navigator.push(HealthPage, {})}
      id="lists.health"
    />
  );
}
