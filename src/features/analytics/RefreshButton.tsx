import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { loadStateOf, type ProgressAndErrorsProps } from './ProgressAndErrors';

/** Refreshes the page without a pull gesture. */
export const RefreshButton = observer(function RefreshButton(props: ProgressAndErrorsProps & { onPress: () => void }) {
  const { source, work, onPress } = props;
  return (
    <Button
      kind="round"
      icon="assets/icons/update.svg"
      label={catalogText('app.refresh')}
      isDisabled={loadStateOf(source).isLoading || work.isRunning}
      onPress={onPress}
      id="analytics.refresh"
    />
  );
});
