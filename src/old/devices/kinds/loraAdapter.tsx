import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindRadioNetwork } from '../../../core/objects/old/radioNetwork';
import { translate } from '../../../core/texts/translate';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { ObjectHead } from '../parts/ObjectHead';
import { AdapterDevices } from '../radio/AdapterDevices';

/** The adapter that connects a controller to its radio devices. */
export default observer(function LoraAdapter({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder}>
        <SwitchRow
          title={translate('Радиосеть')}
          bound={bindRadioNetwork(holder)}
          needsConnection
          id="adapter.network"
        />
      </General>
      <AdapterDevices holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
