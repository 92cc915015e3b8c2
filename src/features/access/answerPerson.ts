import type { PeopleKind } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';

const labels: Readonly<Record<PeopleAnswer, string>> = {
  accept: 'Friends accept',
  reject: 'Friends reject',
  cancel: 'Friends revoke',
  remove: 'Remove',
};

export const answerLabel = (answer: PeopleAnswer): string => translate(labels[answer]);

interface AnswerTarget {
  kind: PeopleKind;
  count?: number;
  /** Whether the technician, or one of several, is the user. */
  includesUser?: boolean;
}

/** Asks for confirmation of an answer. Only a friend's request is accepted without it. */
export async function confirmAnswer(
  navigator: AppNavigator,
  answer: PeopleAnswer,
  target: AnswerTarget,
): Promise<boolean> {
  if (target.kind === 'friends' && answer === 'accept') return true;
  const label = answerLabel(answer);
  const choice = await showAlert(navigator, {
    title: label,
    text: questionFor(answer, target),
    actions: [
      { id: 'access.confirm.cancel', label: translate('Cancel') },
      { id: 'access.confirm.submit', label, isDestructive: answer !== 'accept', isDefault: answer === 'accept' },
    ],
  });
  return choice === 'access.confirm.submit';
}

function questionFor(answer: PeopleAnswer, { kind, count = 1, includesUser }: AnswerTarget): string {
  if (answer === 'accept') {
    const note =
      includesUser && translate(count === 1 ? 'Technicians own accept note' : 'Technicians own accept many note');
    return [translate('Technicians accept warning'), note].filter(Boolean).join('\n\n');
  }
  if (answer === 'remove') {
    if (kind === 'technicians') return translate('Technicians remove confirm');
    return translate(count === 1 ? 'Friends remove one confirm' : 'Friends remove confirm');
  }
  return translate(answer === 'reject' ? 'Friends reject confirm' : 'Friends revoke confirm');
}
