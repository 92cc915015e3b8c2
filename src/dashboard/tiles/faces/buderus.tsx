import { buderusKind } from '../../../core/catalog/binding/buderus/modules';
import type { Face, TileView } from '../tile';
import { Block } from './buderus/Block';
import { Module } from './buderus/Module';

/** A Buderus installation summed up, or one of its modules. */
const BuderusFace = (view: TileView) => (buderusKind(view.object.type) === 'block' ? <Block /> : <Module {...view} />);

export const face: Face = {
  View: BuderusFace,
  // These two have more to tell in that place.
  hasChart: (_, { type }) => !['boiler', 'fm458'].includes(buderusKind(type) ?? ''),
  modeIcons: (preset) => (preset === 1 ? { size: 20 } : undefined),
};
