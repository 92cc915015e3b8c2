import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, onTestFinished, vi } from 'vitest';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { AppContext, HubContext } from '../appContext';
import { AppNavigator, type NavigatorHost } from './navigator';
import { NavigatorView } from './NavigatorView';

// A pending dynamic import would end after the DOM is gone.
afterAll(() => vi.dynamicImportSettled());

/** The services that any view may use, unless the test brings its own. */
const servicesWith = (app: object = {}): App => {
  const never = () => () => {};
  const defaultServices = {
    access: { epoch: 0 },
    notices: { show() {} },
    foreground: { poll: never, beforePause: never, limit: never },
  };
  return Object.assign(app, { ...defaultServices, ...app }) as object as App;
};

/** Draws a view for one test. */
export async function draw(view: ReactNode): Promise<void> {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(async () => {
    await act(async () => root.unmount());
    document.body.replaceChildren();
  });
  await act(async () => root.render(<AppContext value={servicesWith()}>{view}</AppContext>));
}

/**
 * Draws a navigator for one test, without transitions, so that each step takes effect at once.
 * @param app The services that the test's pages need; `hub` likewise
 */
export async function drawNavigator(app?: object, host?: NavigatorHost, hub?: object): Promise<AppNavigator> {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const navigator = new AppNavigator();
  const services = servicesWith(app);
  if (host) {
    onTestFinished(navigator.connect(host));
    navigator.go('/main');
  }
  await draw(
    <AppContext value={services}>
      <HubContext value={hub as Hub | undefined}>
        <NavigatorView navigator={navigator} />
      </HubContext>
    </AppContext>,
  );
  return navigator;
}

/** Runs `work` and waits until the views have updated. */
export async function step(work: () => unknown): Promise<void> {
  await act(async () => void work());
}

const isSeen = (element: Element) => !element.closest('[style*="display: none"]');

/** Presses the button or switch with this test id or text. */
export async function press(name: string): Promise<void> {
  const buttons = [...document.querySelectorAll<HTMLElement>('button, label')].filter(isSeen);
  const button = buttons.find((one) => one.dataset.testid === name || one.textContent === name);
  if (!button) throw new Error(`No button "${name}" among ${buttons.map((one) => one.textContent)}`);
  await step(() => button.click());
}

/** Taps outside the topmost sheet or dialog. */
export const pressBeside = () =>
  step(() => [...document.querySelectorAll<HTMLElement>('[role=dialog]')].at(-1)!.querySelector('div')!.click());

/** Replaces a field's text as if by typing. `isComposing`: the phone's keyboard isn't done with the word. */
export async function type(field: HTMLInputElement, text: string, isComposing = false): Promise<void> {
  await step(() => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, text);
    field.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing }));
  });
}

export const pressEscape = (field: HTMLElement) =>
  step(() => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })));

/** The texts of all visible elements that match the selector. */
export function texts(selector: string): (string | null)[] {
  return [...document.querySelectorAll(selector)].filter(isSeen).map((element) => element.textContent);
}
