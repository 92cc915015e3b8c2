import type { Brand } from '../../core/look';

export const ownBrand: Brand = { key: 'default', name: 'qelvoControl', colour: '#FAB300' };
const vireo: Brand = { key: 'vireo', name: 'Vireo', colour: '#5B93D6' };

/** The partner's brand. Old settings have only a flag for the one partner. */
export function brandOf(partnerId?: string, isPartner?: boolean): Brand {
  return partnerId === vireo.key || isPartner ? vireo : ownBrand;
}
