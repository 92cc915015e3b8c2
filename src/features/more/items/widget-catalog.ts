import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const TileGalleryPage = lazy(() => import('../../gallery/TileGalleryPage'));

export default ({ navigator }: Services): ItemHandler => ({ onPress: () => void navigator.push(TileGalleryPage, {}) });
