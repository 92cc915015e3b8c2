import { translate } from '../../core/texts/translate';
import { type ActionItem, ActionList } from '../choices/ActionList';
import type { AppNavigator } from '../navigation/navigator';
import { decide } from './decide';

/** The label and the kind are those of the button that agrees. */
interface YesNoQuestion extends Pick<ActionItem, 'label' | 'kind'> {
  title: string;
  subtitle: string;
  /** The prefix of the buttons' test ids, as in "sessions.confirm". */
  id: string;
}

/** Asks in a sheet whether to do something. */
export function askWhether(navigator: AppNavigator, question: YesNoQuestion): Promise<boolean | undefined> {
  const { title, subtitle, label, kind, id } = question;
  return decide(navigator, (ask) =>
    ask<boolean>({
      title,
      subtitle,
      content: (step) => (
        <ActionList
          items={[
            { label, kind, onPress: () => step.answer(true), id: `${id}.confirm` },
            { label: translate('Cancel'), onPress: () => step.cancel(), id: `${id}.cancel` },
          ]}
        />
      ),
    }),
  );
}
