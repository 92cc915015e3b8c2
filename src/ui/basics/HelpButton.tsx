/*
 * Shows an icon without text, so the title of the help goes into the `aria-label` to tell several
 * such buttons apart. A press passes the help and the navigator to `explain`.
 */
import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import { useNavigator } from '../navigation/page';
import { explain, type Help } from './explain';
import styles from './HelpButton.module.css';

/** The small info button after a title, which opens its explanation. */
export const HelpButton = observer(function HelpButton({ help }: { help: Help }) {
  // A hook may run only while rendering, so the navigator is fetched here and not in `onPress`.
  const navigator = useNavigator();
  return (
    <Button
      className={styles.help!}
      aria-label={translate('Explain: {}', help.title)}
      onPress={() => void explain(navigator, help)}
    >
      <Icon name="info" size={20} />
    </Button>
  );
});
