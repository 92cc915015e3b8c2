import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { ChoiceList, type Option } from '../../ui/choices/ChoiceList';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useLandscape } from '../../ui/frames/useLandscape';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useDoubleTapGuard } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useExternalChange } from '../../ui/useExternalChange';
import { useOnlineSave } from '../../ui/useOnlineSave';
import { type CurveLimits, type CurvePoint, fixedNumbers, ownCurve, sampleCurve, usualLimits } from './curve';
import styles from './curve.module.css';
import { type ChartLine, CurveChart } from './CurveChart';
import { CurveDraft } from './curveDraft';
import { CurvePoints } from './CurvePoints';
import { PointTable } from './PointTable';

export interface CurveQuestion {
  title: string;
  /** The curves to choose from. Without them only the own curve is edited. */
  options?: readonly Option<string>[];
  /** The open page observes this, `points` and `isEnabled`, which may be getters. */
  curve: string;
  /** The own curve, if there is one. */
  points?: readonly CurvePoint[];
  isEnabled: boolean;
  limits?: CurveLimits;
  /** Edits the own curve as the old cabinet does, with the screen in landscape. */
  isWide?: boolean;
}

export interface CurveAnswer {
  curve: string;
  /** The own curve, if it has changed. */
  points?: readonly CurvePoint[];
}

const fixedLines = fixedNumbers.map((name) => ({ name, points: sampleCurve(name) }));

const CurvePage = observer(function CurvePage(props: CurveQuestion & { close: (answer?: CurveAnswer) => void }) {
  const { title, options, curve, points, isEnabled, limits = usualLimits, isWide, close } = props;
  const [draft] = useState(() => new CurveDraft(curve, points, limits, isWide));
  const [isSettingUp, setSettingUp] = useState(false);
  // "Ready" then becomes "Save".
  useDoubleTapGuard(isSettingUp);
  useExternalChange(() => draft.choose(curve), [curve]);
  useExternalChange(() => draft.replace(points), [JSON.stringify(points)]);

  const save = () => close({ curve: draft.chosenCurve, points: draft.isChanged ? draft.points : undefined });
  const saveOnline = useOnlineSave(save);
  const endSetUp = () => {
    draft.stopEditing();
    setSettingUp(false);
  };
  const ownName = options?.find(({ value }) => value === ownCurve)?.label ?? translate('Own curve');
  const saveButton = (
    <Button kind="text" label={translate('Save')} isDisabled={!isEnabled} onPress={saveOnline} id="editor.save" />
  );
  if (!options || isSettingUp)
    return (
      <CurveFrame
        title={title}
        isWide={isWide}
        action={
          isSettingUp ? (
            <Button kind="text" label={translate('Ready')} onPress={endSetUp} id="editor.ready" />
          ) : (
            saveButton
          )
        }
        chart={<CurvePoints draft={draft} label={ownName} isEnabled={isEnabled} />}
      >
        <PointTable draft={draft} isEnabled={isEnabled} />
      </CurveFrame>
    );
  return (
    <CurveFrame
      title={title}
      isWide={isWide}
      action={saveButton}
      chart={<AllCurves draft={draft} label={title} ownName={ownName} />}
    >
      <CurveList draft={draft} options={options} ownName={ownName} />
      {draft.points && (
        <div className={styles.setUp}>
          <Section look="card">
            <Row title={ownName} value={translate('Set up')} onPress={() => setSettingUp(true)} id="pza.setUp" />
          </Section>
        </div>
      )}
    </CurveFrame>
  );
});

interface CurveFrameProps extends Pick<CurveQuestion, 'title' | 'isWide'> {
  action: ReactNode;
  chart: ReactNode;
  children: ReactNode;
}

/** A page whose chart stays in place while the rest scrolls. */
const CurveFrame = ({ title, isWide, action, chart, children }: CurveFrameProps) => (
  <PageFrame
    bar={
      <div className={styles.head} data-old={isWide || undefined}>
        {isWide && <Landscape />}
        <TitleBar title={title} action={action} />
        {chart}
      </div>
    }
  >
    {children}
  </PageFrame>
);

interface AllCurvesProps {
  draft: CurveDraft;
  label: string;
  ownName: string;
}

/** A chart of all curves, where a tap chooses one. */
const AllCurves = observer(function AllCurves({ draft, label, ownName }: AllCurvesProps) {
  const { chosenCurve, points, window, limits } = draft;
  const lines: ChartLine[] = [...fixedLines];
  if (points?.length) lines.push({ name: ownCurve, label: ownName, points: points.toReversed(), isDashed: true });
  return (
    <CurveChart
      label={label}
      window={window}
      isInverted={limits.outside.isInverted}
      unit={limits.unit}
      lines={lines.map((line) => ({ ...line, isChosen: line.name === chosenCurve }))}
      hasNames
      onChoose={(name) => draft.choose(name)}
      id="pza.selection"
    />
  );
});

interface CurveListProps {
  draft: CurveDraft;
  options: readonly Option<string>[];
  ownName: string;
}

/** The names of the fixed curves, and of the own one if the object has it. */
const CurveList = observer(function CurveList({ draft, options, ownName }: CurveListProps) {
  const shownOptions = options.filter(({ value }) => value !== ownCurve);
  if (draft.points) shownOptions.push({ value: ownCurve, label: ownName });
  return (
    <Section look="card" title={translate('Curve selection')}>
      <div className={styles.choices}>
        <ChoiceList
          label={translate('Curve selection')}
          options={shownOptions}
          value={draft.chosenCurve}
          onChoose={(name) => draft.choose(name)}
          id="pza.curve"
        />
      </div>
    </Section>
  );
});

function Landscape() {
  useLandscape();
  return null;
}

/** Lets the user choose a heating curve and edit the own one; undefined if he leaves without saving. */
export function editCurve(navigator: AppNavigator, question: CurveQuestion): Promise<CurveAnswer | undefined> {
  return navigator.push(CurvePage, question, { title: question.title });
}
