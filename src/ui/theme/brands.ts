import type { Brand } from '../../core/look';

export const ownBrand: Brand = { key: 'default', name: 'qelvoControl', colour: '#FAB300' };
const vireo: Brand = { key: 'vireo', name: 'Vireo', colour: '#5B93D6' };

/** The partner's brand; old settings name the one partner by a flag alone. */
export function brandOf(partnerId?: string, isPartner?: boolean): Brand {
  return partnerId === vireo.key || isPartner ? vireo : ownBrand;
}
