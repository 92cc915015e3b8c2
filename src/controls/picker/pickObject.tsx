import { observer } from 'mobx-react-lite';
import type { JsonMap } from '../../core/json/json';
import type { ListKind } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import type { Ask } from '../../ui/decide/decision';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { ObjectPicker } from './ObjectPicker';

export interface ObjectQuestion {
  /** If missing, the user chooses it first. */
  kind?: ListKind;
  title?: string;
  /** Limits the choice, by parameters of the cloud's lists. */
  filters?: JsonMap | ((kind: ListKind) => JsonMap);
  chosen?: readonly CloudObject[];
  isMultiple?: boolean;
  accepts?: (object: CloudObject) => boolean;
  /** Also offers "All objects", which resolves to an empty list. */
  offersAll?: boolean;
  /** Called before the picker closes. If it fails, the picker stays open. */
  save?: (objects: CloudObject[]) => Promise<void>;
}

/** Lets the user choose one or several objects; undefined if he leaves without a choice. */
export function pickObject(navigator: AppNavigator, question: ObjectQuestion): Promise<CloudObject[] | undefined> {
  return decide(navigator, (ask) => askForObjects(ask, question));
}

/** The steps of `pickObject` within a longer decision. */
export async function askForObjects(ask: Ask, question: ObjectQuestion): Promise<CloudObject[]> {
  const { kind: givenKind, title, filters, offersAll, ...choice } = question;
  const kind =
    givenKind ??
    (await ask<ListKind | 'all'>({
      title: title ?? translate('Objects'),
      content: (step) => <KindStep offersAll={offersAll} onChoose={step.answer} />,
    }));
  if (kind === 'all') return [];
  return ask<CloudObject[]>({
    id: kind,
    title: (givenKind && title) ?? translate(kind === 'devices' ? 'Devices' : 'Programms'),
    isTall: true,
    content: (step) => (
      <WideStep>
        <ObjectPicker
          {...choice}
          kind={kind}
          filters={typeof filters === 'function' ? filters(kind) : filters}
          onChoose={step.answer}
        />
      </WideStep>
    ),
  });
}

interface KindStepProps {
  offersAll?: boolean;
  onChoose: (kind: ListKind | 'all') => void;
}

const KindStep = observer(function KindStep({ offersAll, onChoose }: KindStepProps) {
  const kindEntry = (chosen: ListKind | 'all', id: string, label: string, icon: string) => ({
    id: `picker.category.${id}`,
    label,
    icon,
    hasChevron: chosen !== 'all',
    onPress: () => onChoose(chosen),
  });
  return (
    <ActionList
      items={[
        ...(offersAll ? [kindEntry('all', 'all', translate('All objects'), 'qci-flat-list')] : []),
        kindEntry('devices', 'device', translate('Devices'), 'qci-equipment'),
        kindEntry('programs', 'programs', translate('Programms'), 'qci-programs'),
      ]}
    />
  );
});
