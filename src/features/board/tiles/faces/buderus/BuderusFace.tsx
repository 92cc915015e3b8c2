import { buderusKind } from '../../../../../core/catalog/binding/buderus/modules';
import type { TileView } from '../../tile';
import { Block } from './Block';
import { Module } from './Module';

export default function BuderusFace(view: TileView) {
  return buderusKind(view.object.type) === 'block' ? <Block /> : <Module {...view} />;
}
