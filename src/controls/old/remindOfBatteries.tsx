import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { Button } from 'react-aria-components/Button';
import { FormatFailure } from '../../core/api/errors';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { isJsonMap } from '../../core/json/json';
import { logLine } from '../../core/log/logLine';
import { isKind } from '../../core/model/old/kinds';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import type { Services } from '../../ui/services';
import { OfferButton } from '../OfferButton';
import { OfferSheet } from '../OfferSheet';
import styles from './remindOfBatteries.module.css';
import { showRecord } from './showRecord';

/** Thermostats have their own type of battery, other devices share one. The app stores the type that it named last. */
const thermostatBattery = 1;
const commonBattery = 2;
const shops = { [thermostatBattery]: buildSettings.shops?.thermostat, [commonBattery]: buildSettings.shops?.cr123a };

const maxNames = 4;

/** Reminds of low batteries in the old cabinet every two weeks, of one type of battery at a time. */
export async function remindOfBatteries({ app, navigator }: Pick<Services, 'app' | 'navigator'>): Promise<void> {
  const { oldCabinet, prompts, settings } = app;
  if (!(await prompts.isDue('lowBattery'))) return;
  const devices = await findDischarged(oldCabinet);
  // Claims the reminder only if there is something to say.
  if (!devices.length || !(await prompts.claim('lowBattery'))) return;

  const nextType = settings.current.lowBatteriesType === thermostatBattery ? commonBattery : thermostatBattery;
  const hasNextType = devices.some((device) => batteryTypeOf(device) === nextType);
  const batteryType = hasNextType ? nextType : batteryTypeOf(devices[0]!);
  void settings.change({ lowBatteriesType: batteryType });
  const matchingDevices = devices.filter((device) => batteryTypeOf(device) === batteryType);
  const chosenDevice = await navigator.sheet(BatterySheet, { devices: matchingDevices, shop: shops[batteryType] });
  if (chosenDevice) await showRecord(navigator, chosenDevice);
}

async function findDischarged(oldCabinet: OldCabinetClient): Promise<ObjectRecord[]> {
  try {
    const { batteries, devices } = await oldCabinet.getDischargedDevices();
    if (!batteries || !Array.isArray(devices)) throw new FormatFailure('Expected batteries and devices');
    return devices.filter(isJsonMap).map((json) => parseObjectRecord(json));
  } catch (failure) {
    logLine(`Low batteries not found: ${failure}`);
    return [];
  }
}

const batteryTypeOf = (device: ObjectRecord) => (isKind(device, 'thermostat') ? thermostatBattery : commonBattery);

interface BatterySheetProps {
  devices: readonly ObjectRecord[];
  shop?: string;
  close: (device?: ObjectRecord) => void;
}

const BatterySheet = observer(function BatterySheet({ devices, shop, close }: BatterySheetProps) {
  const { platform } = useApp();
  const namedDevices = devices.slice(0, maxNames);
  const buy = () => {
    close();
    void platform.openOutside(shop!);
  };
  return (
    <OfferSheet
      picture={
        <span className={styles.picture}>
          <Icon name="assets/icons/lowBattery.svg" size={40} />
        </span>
      }
      title={translate('Разряжена батарея')}
      onClose={close}
    >
      <div className={styles.reminder}>
        {translate('battery.isLow')}
        <br />
        {namedDevices.map((device, at) => (
          <Fragment key={device.id}>
            <Button className={styles.device!} onPress={() => close(device)} data-testid={`battery.${device.id}`}>
              {device.name}
            </Button>
            {at < devices.length - 1 && ', '}
          </Fragment>
        ))}
        {devices.length > maxNames && (
          <>
            <br />
            {translate('battery.more', devices.length - maxNames)}
          </>
        )}
        <p>{translate(shop ? 'battery.replaceOrBuy' : 'battery.replace')}</p>
        {shop && <OfferButton label={translate('Buy a battery')} onPress={buy} id="battery.buy" />}
      </div>
    </OfferSheet>
  );
});
