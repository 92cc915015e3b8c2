/*
 * Turns the "service" list of a type's config into actions with translated texts, a command and
 * its conditions. Absent members get defaults here, so users of the view needn't look at the raw
 * config.
 */
import type { JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import { type Condition, parseConditions } from './conditions';
import { integerIn, mapIn, mapsIn, textFormIn } from './members';
import { parseDescription } from './settings';

/** A command on the tab "service", such as a restart. */
export interface ServiceAction {
  id: string;
  caption: string;
  description?: string;
  button: string;
  isDangerous: boolean;
  /** Undefined if the app carries out the action itself, by its id. */
  command?: number;
  payload: JsonMap;
  conditions: readonly Condition[];
}

export const serviceActions: TypeView<readonly ServiceAction[]> = {
  empty: [],
  build: (config, { text }) =>
    mapsIn(config, 'service').map((source) => {
      const caption = text(textFormIn(source, 'caption') ?? '');
      // The key "buttonName" takes precedence over "button", and without either the button shows
      // the caption. The caption is already translated, so it isn't passed through text again.
      const button = textFormIn(source, 'buttonName') ?? textFormIn(source, 'button');
      // An action without a command map ends up with an undefined number and an empty payload.
      const command = mapIn(source, 'command') ?? {};
      return {
        id: textFormIn(source, 'id') ?? '',
        caption,
        description: parseDescription(source, text),
        button: button === undefined ? caption : text(button),
        isDangerous: source.danger === true,
        command: integerIn(command, 'number'),
        payload: mapIn(command, 'payload') ?? {},
        conditions: parseConditions(source),
      };
    }),
};
