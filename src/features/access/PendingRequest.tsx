import type { ReactNode } from 'react';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Section } from '../../ui/rows/Section';
import styles from './access.module.css';
import { answerLabel } from './answerPerson';

interface PendingRequestProps {
  /** The sender, if the page doesn't show it elsewhere. */
  sender?: ReactNode;
  message: string;
  hint: string;
  /** The answers that the user can give. */
  answers: readonly PeopleAnswer[];
  isBusy: boolean;
  onAnswer: (answer: PeopleAnswer) => Promise<void>;
  /** The prefix of the buttons' test ids. */
  id: string;
}

/** A pending request, from the user or from the other person. */
export function PendingRequest({ sender, message, hint, answers, isBusy, onAnswer, id }: PendingRequestProps) {
  return (
    <Section title={translate('Friends request')} look="card">
      <div className={styles.request}>
        {sender}
        {message && <p className={styles.message}>{message}</p>}
        <p className={styles.hint}>{hint}</p>
        <div className={styles.answers}>
          {answers.map((answer) => (
            <Button
              key={answer}
              kind={answer === 'accept' ? 'main' : 'danger'}
              label={answerLabel(answer)}
              isDisabled={isBusy}
              onPress={() => void onAnswer(answer)}
              id={`${id}.${answer}`}
            />
          ))}
        </div>
      </div>
    </Section>
  );
}
