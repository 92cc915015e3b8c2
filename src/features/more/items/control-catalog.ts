import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const GalleryPage = lazy(() => import('../../gallery/GalleryPage'));

export default ({ navigator }: Services): ItemHandler => ({ onPress: () => void navigator.push(GalleryPage, {}) });
