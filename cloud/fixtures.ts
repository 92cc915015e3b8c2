import type { Json, JsonMap } from '../src/core/json/json';
import type { Home } from './home';
import type { OldHome } from './oldHome';

/** The result that a controller reports once it has carried out a command. */
export interface CommandResult {
  code: number;
  payload?: JsonMap;
}

/** Carries out a command; without a result the object changes as its catalog entry says. */
export type Command = (
  home: Home,
  object: JsonMap,
  payload: JsonMap,
) => CommandResult | undefined | Promise<CommandResult>;

/** Checks of payloads by command code. A wrong payload is refused before it reaches the controller. */
export type Payloads = Readonly<Record<number, (payload: JsonMap) => boolean>>;

/** Returns how a command's parameter changes the object's record: new values by path. May throw a refusal. */
export type OldEffect = (
  value: Json,
  context: { home: OldHome; object: JsonMap; params: JsonMap },
) => JsonMap | undefined;
export type OldCommands = Readonly<Record<string, Readonly<Record<string, OldEffect>>>>;

/** What a file of the folder "fixtures" may export. */
export interface Fixtures {
  ann?(home: Home): void;
  vera?(home: Home): void;
  mila?(home: Home): void;
  /** Fills every account's home in the old cabinet. */
  otto?(home: OldHome): void;
  /** The new cabinet's commands by code. */
  commands?: Readonly<Record<number, Command>>;
  payloads?: Payloads;
  oldCommands?: OldCommands;
}

const files = import.meta.glob<Fixtures>(['./fixtures/*.ts', '!**/*.test.ts'], { eager: true });
const alwaysIncluded = 'shared';
const allNames = Object.keys(files).map((path) => path.slice('./fixtures/'.length, -3));

/** The files with these names, by default all; "shared" comes first. */
export function fixturesOf(names: readonly string[] = allNames): Fixtures[] {
  if (names.length === 0) return [];
  return [...new Set([alwaysIncluded, ...names])].map((name) => {
    const file = files[`./fixtures/${name}.ts`];
    if (!file) throw new Error(`cloud/fixtures has no file ${name}.ts`);
    return file;
  });
}

/** Old-cabinet commands that can also rename the object. */
const renamingCommands =
  /^(set_prog_therm|set_thermostat.*|send_system_name|change_name_3x_device|send_(?!opentherm).*_program_3x_system)$/;
const rename: OldEffect = (name) => ({ 'config.name': name });

/** Merges the commands of all files, parameter by parameter. */
export function oldCommandsOf(fixtures: readonly Fixtures[]): OldCommands {
  const merged: Record<string, Record<string, OldEffect>> = {};
  for (const { oldCommands = {} } of fixtures)
    for (const [name, parameters] of Object.entries(oldCommands))
      merged[name] = { ...(renamingCommands.test(name) && { name: rename }), ...merged[name], ...parameters };
  return merged;
}
