import { observer } from 'mobx-react-lite';
import { Activity, type MouseEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { SheetFrame } from '../frames/SheetFrame';
import { AnimatedHeight } from '../motion/AnimatedHeight';
import { useBack, usePage, useDoubleTapGuard } from '../navigation/page';
import styles from './decide.module.css';
import type { AskedStep, Decision } from './decision';

interface DecisionPageProps {
  decision: Pick<Decision<unknown>, 'steps' | 'current' | 'isForward' | 'back'>;
  onShow: (close: () => void) => void;
  /** Called on any input or press of a button. */
  onTouch: () => void;
  close: () => void;
}

/** Shows the current step. Earlier steps stay mounted but hidden. */
export const DecisionPage = observer(function DecisionPage({ decision, onShow, onTouch, close }: DecisionPageProps) {
  const { steps, current, isForward } = decision;
  const { isTop } = usePage();
  const goBack = current?.canGoBack ? () => decision.back() : close;
  const shown = useRef<HTMLElement>(null);

  const tellShown = useEffectEvent(() => onShow(close));
  // Returns nothing: React would call a returned function when another page covers this one.
  useLayoutEffect(() => void tellShown(), []);
  useBack(goBack);
  useDoubleTapGuard(current);
  useEffect(() => {
    if (!isTop) return;
    const cancelByKey = (event: KeyboardEvent) => event.key === 'Escape' && !event.defaultPrevented && close();
    addEventListener('keydown', cancelByKey);
    return () => removeEventListener('keydown', cancelByKey);
  }, [isTop, close]);
  // The pressed button is hidden with its step, so the new step takes the focus. The first leaves it to the sheet.
  const takeFocus = useEffectEvent(() => {
    const isFirst = current?.place === 0 && isForward;
    if (!isFirst && !shown.current?.contains(document.activeElement)) shown.current?.focus({ preventScroll: true });
  });
  useLayoutEffect(() => takeFocus(), [current]);

  const notePress = ({ target }: MouseEvent) => {
    if ((target as Element).closest('button')) onTouch();
  };

  return (
    <SheetFrame
      title={current?.title ?? ''}
      onBack={current?.canGoBack ? goBack : undefined}
      onCancel={close}
      cancelId="decision.cancel"
      isTall={current?.isTall}
    >
      <AnimatedHeight duration={current?.isTall ? 0 : 180}>
        <div data-testid="decision.page">
          {steps.map((step) => (
            <Activity key={step.key} mode={step === current ? 'visible' : 'hidden'}>
              <section
                ref={shown}
                className={styles.step}
                tabIndex={-1}
                data-enters={isForward ? 'forward' : 'back'}
                onInput={onTouch}
                onClickCapture={notePress}
              >
                <div className={styles.card}>
                  {step.subtitle && <p className={styles.subtitle}>{step.subtitle}</p>}
                  <StepContent step={step} />
                </div>
              </section>
            </Activity>
          ))}
        </div>
      </AnimatedHeight>
    </SheetFrame>
  );
});

const StepContent = observer(function StepContent({ step }: { step: AskedStep }) {
  return step.content();
});

/** Gives a step, such as a picker, the whole width of the sheet in place of a card. */
export function WideStep({ children }: { children: ReactNode }) {
  return <div className={styles.wide}>{children}</div>;
}
