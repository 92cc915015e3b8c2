import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { controllerGenerationOf, hasAutomaticModes } from '../../../../core/model/old/controller';
import {
  type HeatingMode,
  heatingModeOf,
  isPresetMode,
  presetText,
  programmeVariant,
} from '../../../../core/model/old/heatingProgramme';
import { offeredModes } from '../../../../core/model/old/offeredModes';
import { selectMode } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { AnimatedHeight } from '../../../../ui/motion/AnimatedHeight';
import { Section } from '../../../../ui/rows/Section';
import { NamedSetting } from '../../parts/SettingRows';
import { ModeButtons } from './ModeButtons';
import styles from './modes.module.css';
import { PresetSettings, WeekRow } from './PresetSettings';

/** The modes of a newer heating programme, and the settings of each. */
export const ProgrammeModes = observer(function ProgrammeModes({ holder }: HolderProps) {
  const [openMode, setOpenMode] = useState<HeatingMode>();
  const opened = useRef<HTMLDivElement>(null);
  const { record } = holder;
  const variant = programmeVariant(record);
  // The programme of all circuits has no temperatures: each circuit has its own.
  const isGlobal = variant === 'global';
  const valueTextOf = (mode: HeatingMode) =>
    isGlobal || !isPresetMode(mode) ? undefined : (presetText(record, mode) ?? '-');
  const settings = {
    has: (mode: HeatingMode) => mode === 'Schedule' || isPresetMode(mode),
    open: openMode,
    toggle: (mode: HeatingMode) => {
      flushSync(() => setOpenMode(mode === openMode ? undefined : mode));
      // The modes may end at the screen's lower edge, and their settings come below.
      opened.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    },
  };
  return (
    <div>
      <Section
        title={translate(isGlobal ? 'Heating mode' : 'Global heating mode')}
        look="card"
        footer={isGlobal && translate('modes.ofAllCircuits')}
      >
        {variant === 'circuit' && controllerGenerationOf(record) !== 'Nova' && hasAutomaticModes(record) && (
          <NamedSetting
            holder={holder}
            title={translate('Вид управления')}
            setting="auto_mode_conf.control_mode"
            names={[translate('Комбинированный'), translate('Только по запросу')]}
            needsConnection
          />
        )}
        <ModeButtons
          modes={offeredModes(record)}
          selectedMode={heatingModeOf(record)}
          valueTextOf={valueTextOf}
          onChoose={(mode) => selectMode(holder, mode)}
          settings={isGlobal ? undefined : settings}
        />
        {isGlobal && <WeekRow holder={holder} />}
      </Section>
      <AnimatedHeight duration={250}>
        {openMode && (
          <div key={openMode} ref={opened} className={styles.opened}>
            <PresetSettings holder={holder} mode={openMode} />
          </div>
        )}
      </AnimatedHeight>
    </div>
  );
});
