import { decide } from '../../ui/decide/decide';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { CommandCourse, Outcome } from './commandProgress';
import { ProgressStep } from './ProgressStep';

/** Sends a command and shows how it goes; undefined when the user leaves before its end, which doesn't stop it. */
export function followCommand(
  navigator: AppNavigator,
  course: CommandCourse,
  id?: string,
): Promise<Outcome | undefined> {
  return decide(navigator, (ask) =>
    ask<Outcome>({
      title: course.title,
      content: (step) => <ProgressStep course={course} onEnd={(outcome) => step.answer(outcome)} id={id} />,
    }),
  );
}
