import type { ReactNode } from 'react';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Section } from '../../ui/rows/Section';
import styles from './access.module.css';
import { answerLabel } from './answerPerson';

interface RequestProps {
  /** Who has sent it, where the page doesn't say so. */
  from?: ReactNode;
  message: string;
  hint: string;
  /** What can be said to it. */
  answers: readonly PeopleAnswer[];
  isBusy: boolean;
  onAnswer: (answer: PeopleAnswer) => Promise<void>;
  /** Begins the names of the buttons. */
  id: string;
}

/** A request that waits for an answer, the user's or the other's. */
export function Request({ from, message, hint, answers, isBusy, onAnswer, id }: RequestProps) {
  return (
    <Section title={translate('Friends request')} look="card">
      <div className={styles.request}>
        {from}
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
