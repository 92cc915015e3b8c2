import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { usePageAddress } from '../../ui/navigation/page';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './ShareButton.module.css';
import { shareLink } from './shareLink';

interface ShareButtonProps {
  path: string;
  /** Whether the bar has room for the text, too. */
  isWide?: boolean;
}

/** Shares a link to a path, which also becomes the page's address. */
export const ShareButton = observer(function ShareButton({ path, isWide }: ShareButtonProps) {
  const app = useApp();
  usePageAddress(path);
  // A double tap would share twice, which phones refuse while their share sheet is open.
  const { run } = useTaskRunner(() => {});
  const share = () => void run(() => shareLink(app, path));
  return (
    <Button
      kind={isWide ? 'pill' : 'round'}
      icon="qelvo-icon-share"
      label={translate('Share')}
      onPress={share}
      className={isWide ? styles.wide : undefined}
      id="share.link"
    />
  );
});
