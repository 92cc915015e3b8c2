import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, onTestFinished, vi } from 'vitest';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { AppContext, HubContext } from '../appContext';
import { AppNavigator, type Surroundings } from './navigator';
import { NavigatorView } from './NavigatorView';

// What is still on its way would find a page that is gone.
afterAll(() => vi.dynamicImportSettled());

/** What any view may use, beside what a test brings. */
const servicesWith = (app: object = {}): App => {
  const never = () => () => {};
  const usual = {
    access: { epoch: 0 },
    notices: { show() {} },
    foreground: { every: never, beforePause: never, limit: never },
  };
  return Object.assign(app, { ...usual, ...app }) as object as App;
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
 * A navigator on screen for one test; nothing slides, so each step is through at once.
 * @param app as much of the services as its pages need, and so with `hub`
 */
export async function drawNavigator(app?: object, surroundings?: Surroundings, hub?: object): Promise<AppNavigator> {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const navigator = new AppNavigator();
  const services = servicesWith(app);
  if (surroundings) {
    onTestFinished(navigator.connect(surroundings));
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

/** Does something and waits until the views have followed. */
export async function step(work: () => unknown): Promise<void> {
  await act(async () => void work());
}

const isSeen = (element: Element) => !element.closest('[style*="display: none"]');

/** Presses the button or switch with this identifier or text. */
export async function press(name: string): Promise<void> {
  const buttons = [...document.querySelectorAll<HTMLElement>('button, label')].filter(isSeen);
  const button = buttons.find((one) => one.dataset.testid === name || one.textContent === name);
  if (!button) throw new Error(`No button "${name}" among ${buttons.map((one) => one.textContent)}`);
  await step(() => button.click());
}

/** Taps beside the sheet or dialog on top. */
export const pressBeside = () =>
  step(() => [...document.querySelectorAll<HTMLElement>('[role=dialog]')].at(-1)!.querySelector('div')!.click());

/** Types a text over that of a field. A phone's keyboard may still be putting it together. */
export async function type(field: HTMLInputElement, text: string, isComposing = false): Promise<void> {
  await step(() => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, text);
    field.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing }));
  });
}

export const pressEscape = (field: HTMLElement) =>
  step(() => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })));

/** The texts of the elements on show that match, from the bottom up. */
export function texts(selector: string): (string | null)[] {
  return [...document.querySelectorAll(selector)].filter(isSeen).map((element) => element.textContent);
}
