import { expect, test } from 'vitest';
import type { App } from '../../core/app';
import type { Json, JsonMap } from '../../core/json/json';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import { connectWifi } from './connectWifi';
import type { WifiServices } from './wifiLink';

setTexts('ru', {});

test('a user who goes back to the networks while the controller joins one sees there how that ends', async () => {
  const finish: ((result: JsonMap) => void)[] = [];
  const services = {
    newCabinet: { version: 'v4' },
    systemCommands: { sendSystemCommand: () => new Promise<Json>((resolve) => finish.push(resolve)) },
  } as unknown as WifiServices;
  const app = { access: { epoch: 0 }, notices: {} } as unknown as App;
  const navigator = await drawNavigator(app);
  await step(() => void connectWifi(navigator, app, services, 412));
  await step(() => finish[0]!({ code: 0, payload: { list: [{ ssid: 'Home', bars: 3 }] } }));
  await press('wifi.network.Home');
  await press('wifi.connect');
  await step(() => void navigator.back());
  expect(texts('[role=status]')).toEqual(['']);
  await step(() => finish[1]!({ code: 2 }));
  expect(texts('[role=status]')).toEqual(['Home: app.wifiWrongPassword']);
});
