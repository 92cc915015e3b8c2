/** Name and colours of the maker or of a partner; `Logo` draws its signs. */
export interface Brand {
  key: 'default' | 'vireo';
  name: string;
  colour: string;
  /** In the dark, if it differs. */
  darkColour?: string;
}

export const ownBrand: Brand = { key: 'default', name: 'qelvoControl', colour: '#FAB300' };
const vireo: Brand = { key: 'vireo', name: 'Vireo', colour: '#5B93D6' };

/** The partner's brand; old settings name the one partner by a flag alone. */
export function brandOf(partnerId?: string, isPartner?: boolean): Brand {
  return partnerId === vireo.key || isPartner ? vireo : ownBrand;
}
