import type { Json, JsonMap } from '../src/core/json/json';
import type { Home } from './home';
import type { OldHome } from './oldHome';

/** What a controller answers to a command, once it has carried it out. */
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

/** By the codes of commands, whether a payload is in order; others are refused before the controller hears of them. */
export type Payloads = Readonly<Record<number, (payload: JsonMap) => boolean>>;

/**
 * What becomes of a parameter: the path at which later copies of the object show it, or a function that gives what they
 * show, by paths. It may throw a refusal.
 */
export type OldEffect =
  | string
  | ((value: Json, to: { home: OldHome; object: JsonMap; params: JsonMap }) => JsonMap | undefined);
export type OldCommands = Readonly<Record<string, Readonly<Record<string, OldEffect>>>>;

/** What a file of the folder "furniture" may export. */
export interface Furniture {
  ann?(home: Home): void;
  vera?(home: Home): void;
  mila?(home: Home): void;
  /** Everyone's home in the old cabinet. */
  otto?(home: OldHome): void;
  /** By their codes. */
  commands?: Readonly<Record<number, Command>>;
  payloads?: Payloads;
  /** By their names, each with its parameters. */
  oldCommands?: OldCommands;
}

const files = import.meta.glob<Furniture>(['./furniture/*.ts', '!**/*.test.ts'], { eager: true });
const first = 'shared';
const all = Object.keys(files).map((path) => path.slice('./furniture/'.length, -3));

/** The files with these names, else all; what they share comes first. */
export function furnitureOf(names: readonly string[] = all): Furniture[] {
  if (names.length === 0) return [];
  return [...new Set([first, ...names])].map((name) => {
    const found = files[`./furniture/${name}.ts`];
    if (!found) throw new Error(`cloud/furniture has no file ${name}.ts`);
    return found;
  });
}

/** These old commands also rename the object. */
const renaming =
  /^(set_prog_therm|set_thermostat.*|send_system_name|change_name_3x_device|send_(?!opentherm).*_program_3x_system)$/;

/** All that the files say of a command counts. */
export function oldCommandsOf(furniture: readonly Furniture[]): OldCommands {
  const joined: Record<string, Record<string, OldEffect>> = {};
  for (const { oldCommands = {} } of furniture)
    for (const [name, parameters] of Object.entries(oldCommands))
      joined[name] = { ...(renaming.test(name) && { name: 'config.name' }), ...joined[name], ...parameters };
  return joined;
}
