import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { ProgrammeSetting, SettingValue } from '../../../core/model/old/programmeSettings';
import { bindProgramme } from '../../../core/objects/old/programme';
import type { NumberRange } from '../../../ui/fields/number';
import { NumberRow } from '../../../ui/rows/NumberRow';
import type { RowContent } from '../../../ui/rows/RowFrame';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { NamedRow } from './NamedRow';

type SettingOf<T> = {
  [K in ProgrammeSetting]: NonNullable<SettingValue<K>> extends T ? K : never;
}[ProgrammeSetting];

interface SettingProps<T> extends HolderProps, Pick<RowContent, 'help' | 'description'> {
  title: string;
  setting: SettingOf<T>;
  needsConnection?: boolean;
}

interface NumberSettingProps extends SettingProps<number> {
  range: NumberRange;
  wraps?: boolean;
}

interface NamedSettingProps extends SettingProps<number> {
  names: readonly string[] | ReadonlyMap<number, string>;
}

const idOf = (setting: string) => `programme.${setting}`;

/** The switch of a setting of a heating programme. */
export const SwitchSetting = observer(function SwitchSetting({ holder, setting, ...row }: SettingProps<boolean>) {
  return <SwitchRow {...row} bound={bindProgramme(holder, setting)} id={idOf(setting)} />;
});

export const NumberSetting = observer(function NumberSetting({ holder, setting, ...row }: NumberSettingProps) {
  return <NumberRow {...row} bound={bindProgramme(holder, setting)} none="" id={idOf(setting)} />;
});

export const NamedSetting = observer(function NamedSetting({ holder, setting, ...row }: NamedSettingProps) {
  return <NamedRow {...row} bound={bindProgramme(holder, setting)} id={idOf(setting)} />;
});
