const command = 'set_mixer';

/** The path of a mixer's setting and the command that changes it, for `bindDevice`. */
export const mixerSetting = (name: string) => ({ at: `config.${name}`, param: name, command });
