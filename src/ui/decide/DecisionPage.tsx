import { observer } from 'mobx-react-lite';
import { Activity, type MouseEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { SheetFrame } from '../frames/SheetFrame';
import { AnimatedHeight } from '../motion/AnimatedHeight';
import { useBack, usePage, useStep } from '../navigation/page';
import styles from './decide.module.css';
import type { AskedStep, Decision } from './decision';

interface DecisionPageProps {
  decision: Pick<Decision<unknown>, 'steps' | 'current' | 'isForward' | 'back'>;
  onShow: (close: () => void) => void;
  /** Something has been typed, set or answered. */
  onTouch: () => void;
  close: () => void;
}

/** Shows the current step; those already seen keep their state and rest. */
export const DecisionPage = observer(function DecisionPage({ decision, onShow, onTouch, close }: DecisionPageProps) {
  const { steps, current, isForward } = decision;
  const { isTop } = usePage();
  const goBack = current?.canGoBack ? () => decision.back() : close;
  const shown = useRef<HTMLElement>(null);

  const tellShown = useEffectEvent(() => onShow(close));
  // What it gives back would run, as the effect's end, when another page covers this one.
  useLayoutEffect(() => void tellShown(), []);
  useBack(goBack);
  useStep(current);
  useEffect(() => {
    if (!isTop) return;
    const cancelByKey = (event: KeyboardEvent) => event.key === 'Escape' && !event.defaultPrevented && close();
    addEventListener('keydown', cancelByKey);
    return () => removeEventListener('keydown', cancelByKey);
  }, [isTop, close]);
  // The button that was pressed is hidden with its step. The first step leaves the focus to the sheet.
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

/** For a step that takes the whole width, such as a picker, in place of standing on a card. */
export function WideStep({ children }: { children: ReactNode }) {
  return <div className={styles.wide}>{children}</div>;
}
