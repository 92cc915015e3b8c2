import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { usePageAddress } from '../../ui/navigation/page';
import { shareLink } from './shareLink';

/** Shares a link to a path, which also becomes the page's address. */
export const ShareButton = observer(function ShareButton({ path }: { path: string }) {
  const app = useApp();
  usePageAddress(path);
  const share = () => void shareLink(app, path);
  return <Button kind="round" icon="qelvo-icon-share" label={translate('Share')} onPress={share} id="share.link" />;
});
