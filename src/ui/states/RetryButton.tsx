import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button, type ButtonProps } from '../basics/Button';
import { useWhenConnected } from '../useWhenConnected';

interface RetryButtonProps extends Pick<ButtonProps, 'kind' | 'isDisabled' | 'id'> {
  label?: string;
  /** Must only read data: it is also called once a lost connection is back. */
  onRetry: () => void;
}

/** A button beside an error message that loads the missing data. */
export const RetryButton = observer(function RetryButton(props: RetryButtonProps) {
  const { label = translate('Retry'), onRetry, ...others } = props;
  useWhenConnected(onRetry);
  return <Button {...others} label={label} onPress={onRetry} />;
});
