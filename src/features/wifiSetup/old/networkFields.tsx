/*
 * Connects the entry form to an EnteredNetwork. The hook creates the object for a page, and the
 * two fields show its values and report each change back to it. They keep no copy of their own, so
 * both must get the same object as the page that checks and uses the credentials.
 */
import { observer } from 'mobx-react-lite';
import { longestNetworkName, longestNetworkPassword } from '../../../core/model/wifiCredentials';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { byteLimit } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { useHolder } from '../../../ui/navigation/page';
import { EnteredNetwork } from './enteredNetwork';

export function useEnteredNetwork(): EnteredNetwork {
  const { platform } = useApp();
  // The assertion demands a platform with Wi-Fi, so pages that use this hook must not be opened on
  // one without it.
  return useHolder(() => new EnteredNetwork(platform.wifi!));
}

interface FieldProps {
  network: EnteredNetwork;
  look?: 'row';
}

export const NameField = observer(function NameField({ network, look }: FieldProps) {
  // The limit is in bytes rather than characters, because a letter can take several: 17 Cyrillic
  // letters take 34 bytes in UTF-8.
  return (
    <TextField
      placeholder={translate('Network name')}
      value={network.ssid}
      onChange={(ssid) => network.typeName(ssid)}
      filter={byteLimit(longestNetworkName)}
      autoComplete="off"
      look={look}
      id="wifi.name"
    />
  );
});

export const PasswordField = observer(function PasswordField({ network, look }: FieldProps) {
  return (
    <TextField
      placeholder={translate('password')}
      kind="password"
      value={network.password}
      onChange={(password) => network.typePassword(password)}
      filter={byteLimit(longestNetworkPassword)}
      autoComplete="off"
      look={look}
      id="wifi.password"
    />
  );
});
