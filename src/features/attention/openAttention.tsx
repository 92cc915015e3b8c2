import { showObject } from '../../controls/showObject';
import type { Hub } from '../../core/hub';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { AttentionList } from './AttentionList';

/** Lists what needs attention, and opens the object that the user picks. Resolves when that is closed again. */
export async function openAttention(navigator: AppNavigator, hub: Hub): Promise<void> {
  const object = await pickAttention(navigator, hub);
  if (object) await showObject(navigator, object);
}

function pickAttention(navigator: AppNavigator, { lists }: Hub): Promise<CloudObject | undefined> {
  return decide(navigator, (ask) =>
    ask<CloudObject>({
      title: catalogText('controllers.objects.requireAttention'),
      content: ({ answer }) => (
        <WideStep>
          <AttentionList lists={lists} onPick={answer} />
        </WideStep>
      ),
    }),
  );
}
