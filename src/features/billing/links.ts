import { buildSettings } from '../../platform/buildSettings';

const { help, site } = buildSettings;

/** Help on choosing a tariff. */
export const tariffHelp = help && `${help}/raraz-work/tariff-selection`;
export const simCards = site && `${site}/sim-cards?rs=app_simcards`;
