import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { Commands } from '../../../core/api/old/commands';
import { Scripts } from '../../../core/objects/old/scripts';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useHolder } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { useServices } from '../../../ui/services';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { ActivateButton } from '../scripts/ActivateButton';
import { pickRuleDevice } from '../scripts/pickRuleDevice';
import styles from '../scripts/scripts.module.css';

const ScriptPage = lazy(() => import('../scripts/ScriptPage'));

/** The scripts of a controller, one of which is active. */
export default observer(function ScriptsProgramme({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const scripts = useHolder(() => new Scripts(holder, new Commands(app.oldCabinet), app.oldCabinet));
  const { active } = scripts;

  const open = (id: string) => void navigator.push(ScriptPage, { scripts, id }, { title: scripts.find(id)?.title });
  const add = async () => {
    const script = scripts.add(translate('New script'));
    const rule = scripts.addRule(script);
    const device = await pickRuleDevice(navigator, holder);
    if (!device) return;
    scripts.setDevice(script, rule, device);
    if (scripts.find(script)) open(script);
  };
  return (
    <>
      <h1 className={styles.active}>{active?.title}</h1>
      <Section title={translate('Global')} look="card">
        <SwitchRow title={translate('Enabled')} bound={scripts.isEnabled} needsConnection id="scripts.enabled" />
        <FavoriteRow holder={holder} />
        <AccessRow holder={holder} />
      </Section>
      <Section title={translate('Scripts')} look="card">
        {scripts.all.map(({ id, title }) => (
          <Row
            key={id}
            leading={<ActivateButton scripts={scripts} id={id} />}
            title={title}
            onPress={() => open(id)}
            id={`script.${id}`}
          />
        ))}
        <Row
          title={translate('Add script')}
          isAction
          hidesChevron
          needsConnection
          onPress={() => void add()}
          id="scripts.add"
        />
      </Section>
      <JournalSection holder={holder} />
    </>
  );
});
