import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { usePageAddress } from '../../ui/navigation/page';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { shareLink } from './shareLink';

/** Shares a link to a path, which also becomes the page's address. */
export const ShareButton = observer(function ShareButton({ path }: { path: string }) {
  const app = useApp();
  usePageAddress(path);
  // A double tap would share twice, which phones refuse while their share sheet is open.
  const { run } = useTaskRunner(() => {});
  const share = () => void run(() => shareLink(app, path));
  return <Button kind="round" icon="qelvo-icon-share" label={translate('Share')} onPress={share} id="share.link" />;
});
