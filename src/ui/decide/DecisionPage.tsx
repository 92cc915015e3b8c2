import { observer } from 'mobx-react-lite';
import {
  Activity,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { SheetFrame } from '../frames/SheetFrame';
import { scrollerOf } from '../lists/ReachedEnd';
import { AnimatedHeight } from '../motion/AnimatedHeight';
import { useBack, usePage, useDoubleTapGuard } from '../navigation/page';
import styles from './decide.module.css';
import type { AskedStep, Decision } from './decision';

interface DecisionPageProps {
  decision: Pick<Decision<unknown>, 'steps' | 'currentStep' | 'isForward' | 'back'>;
  onShow: (close: () => void) => void;
  /** Called on any input or press of a button. */
  onTouch: () => void;
  close: () => void;
}

/** Shows the current step. Earlier steps stay mounted but hidden. */
export const DecisionPage = observer(function DecisionPage({ decision, onShow, onTouch, close }: DecisionPageProps) {
  const { steps, currentStep, isForward } = decision;
  const goBack = currentStep?.canGoBack ? () => decision.back() : close;

  const reportShown = useEffectEvent(() => onShow(close));
  // Returns nothing: React would call a returned function when another page covers this one.
  useLayoutEffect(() => void reportShown(), []);
  useBack(goBack);
  useDoubleTapGuard(currentStep);
  useEscape(close);
  const shownStep = useStepFocus(currentStep, isForward);

  const reportPress = ({ target }: MouseEvent) => {
    if ((target as Element).closest('button')) onTouch();
  };

  return (
    <SheetFrame
      title={currentStep?.title ?? ''}
      onBack={currentStep?.canGoBack ? goBack : undefined}
      onCancel={close}
      cancelId="decision.cancel"
      isTall={currentStep?.isTall}
    >
      <AnimatedHeight duration={currentStep?.isTall ? 0 : 180}>
        <div data-testid="decision.page">
          {steps.map((step) => (
            <Activity key={step.key} mode={step === currentStep ? 'visible' : 'hidden'}>
              <section
                ref={shownStep}
                className={styles.step}
                tabIndex={-1}
                aria-label={step.title}
                data-enters={isForward ? 'forward' : 'back'}
                onInput={onTouch}
                onClickCapture={reportPress}
              >
                <StepCard step={step} />
              </section>
            </Activity>
          ))}
        </div>
      </AnimatedHeight>
    </SheetFrame>
  );
});

function useEscape(close: () => void): void {
  const { isTop } = usePage();
  useEffect(() => {
    if (!isTop) return;
    const closeOnEscape = (event: KeyboardEvent) => event.key === 'Escape' && !event.defaultPrevented && close();
    addEventListener('keydown', closeOnEscape);
    return () => removeEventListener('keydown', closeOnEscape);
  }, [isTop, close]);
}

/**
 * Focuses each new step, since the pressed button is hidden with its own. The first leaves the focus to the sheet.
 * Returns a `ref` for the steps.
 */
function useStepFocus(currentStep: AskedStep | undefined, isForward: boolean): RefObject<HTMLElement | null> {
  const shownStep = useRef<HTMLElement>(null);
  const focusStep = useEffectEvent(() => {
    const isFirst = currentStep?.questionIndex === 0 && isForward;
    if (!isFirst && !shownStep.current?.contains(document.activeElement))
      shownStep.current?.focus({ preventScroll: true });
  });
  useLayoutEffect(() => focusStep(), [currentStep]);
  return shownStep;
}

const StepCard = observer(function StepCard({ step }: { step: AskedStep }) {
  const card = useScrollPlace();
  return (
    <div ref={card} className={styles.card}>
      {step.subtitle && <p className={styles.subtitle}>{step.subtitle}</p>}
      {step.content()}
    </div>
  );
});

/** Shows each step from its top, and an earlier one where it was left. Returns a `ref` for its content. */
function useScrollPlace(): RefObject<HTMLDivElement | null> {
  const content = useRef<HTMLDivElement>(null);
  const place = useRef(0);
  useLayoutEffect(() => {
    const scroller = scrollerOf(content.current!);
    if (!scroller) return;
    scroller.scrollTop = place.current;
    return () => void (place.current = scroller.scrollTop);
  }, []);
  return content;
}

/** Gives a step, such as a picker, the whole width of the sheet in place of a card. */
export function WideStep({ children }: { children: ReactNode }) {
  return <div className={styles.wide}>{children}</div>;
}
