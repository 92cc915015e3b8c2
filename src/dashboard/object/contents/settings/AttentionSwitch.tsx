import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { useApp, useHub } from '../../../../ui/appContext';
import { Section } from '../../../../ui/rows/Section';
import { SwitchRow } from '../../../../ui/rows/SwitchRow';
import { attentionSettings } from '../../attention';

/** Whether the object shows in the attention list when something is wrong with it. */
export const AttentionSwitch = observer(function AttentionSwitch({ object }: { object: CloudObject }) {
  const { notices, access } = useApp();
  const { userSettings } = useHub();
  const settings = attentionSettings(object.type);
  if (!settings) return null;
  const { title, caption, description, hiddenPath } = settings;
  const bound = {
    value: !userSettings.hiddenObjects(hiddenPath).includes(object.id),
    isBusy: userSettings.isBusy(`appearance.frontend.${hiddenPath}`),
    isEnabled: true,
    set: (isShown: boolean) => {
      const tell = (failure: unknown) => notices.show({ title: access.failureText(failure), tone: 'error' });
      userSettings.hideObject(hiddenPath, object.id, !isShown).catch(tell);
    },
  };
  return (
    <Section look="card" title={catalogText(title)}>
      <SwitchRow
        title={catalogText(caption)}
        description={catalogText(description)}
        bound={bound}
        id="object.attention.show"
      />
    </Section>
  );
});
