import { observer } from 'mobx-react-lite';
import { showFailure } from '../../../../controls/showFailure';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { useApp, useHub } from '../../../../ui/appContext';
import { Description } from '../../../../ui/fields/Description';
import { Section } from '../../../../ui/rows/Section';
import { SwitchRow } from '../../../../ui/rows/SwitchRow';
import { attentionSettings } from '../../attention';

/** Switches whether the attention list may show an object. */
export const AttentionSwitch = observer(function AttentionSwitch({ object }: { object: CloudObject }) {
  const { notices } = useApp();
  const { userSettings } = useHub();
  const settings = attentionSettings(object.type);
  if (!settings) return null;
  const { title, caption, description, hiddenPath } = settings;
  const isBusy = userSettings.isBusy(`appearance.frontend.${hiddenPath}`);
  const isLoading = userSettings.isEmpty && userSettings.state === 'loading';
  const bound = {
    value: !userSettings.hiddenObjects(hiddenPath).includes(object.id),
    isBusy,
    isEnabled: !isBusy && !isLoading,
    set: (isShown: boolean) => {
      userSettings
        .hideObject(hiddenPath, object.id, !isShown)
        .catch((failure: unknown) => showFailure(notices, failure));
    },
  };
  return (
    <Section look="card" title={catalogText(title)}>
      <SwitchRow
        title={catalogText(caption)}
        description={<Description text={catalogText(description)} />}
        bound={bound}
        id="object.attention.show"
      />
    </Section>
  );
});
