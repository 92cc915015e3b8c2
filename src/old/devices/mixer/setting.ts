const command = 'set_mixer';

/** Where a mixer keeps a setting, and what its command calls it. */
export const mixerSetting = (name: string) => ({ at: `config.${name}`, param: name, command });
