import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useApp } from '../../../ui/appContext';
import { useHolder } from '../../../ui/navigation/page';
import { ProgressCard } from '../../../ui/states/ProgressCard';
import { useFailureNotice } from '../../../ui/useFailureNotice';
import { type CommandTask, CommandProgress, type Outcome } from './commandProgress';

interface ProgressStepProps {
  task: CommandTask;
  onEnd: (outcome: Outcome) => void;
  id?: string;
}

/** Sends a command when it mounts, and shows the progress. Can be used in a step of `decide`. */
export function ProgressStep({ task, onEnd, id }: ProgressStepProps) {
  const { foreground } = useApp();
  const progress = useHolder(() => new CommandProgress(task, foreground));
  useFailureNotice(
    () => !progress.outcome,
    () => progress.failure,
  );
  const end = useEffectEvent(onEnd);
  useEffect(
    () =>
      when(
        () => progress.outcome !== undefined,
        () => end(progress.outcome!),
      ),
    [progress],
  );
  return <StageCard progress={progress} id={id} />;
}

const StageCard = observer(function StageCard({ progress, id }: { progress: CommandProgress; id?: string }) {
  const { title, text = '', percent } = progress.stage;
  return <ProgressCard title={title} status={text} percent={percent} id={id} />;
});
