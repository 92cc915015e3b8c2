import { loadAndOpen } from '../../ui/navigation/loadAndOpen';
import { useServices } from '../../ui/services';
import type { Favourites } from './favourites';

/** Returns a function that lets the user add objects to the board. */
export function useAddFavourites(favourites: Favourites): () => Promise<void> {
  const services = useServices();
  return () =>
    loadAndOpen(
      services.navigator,
      () => import('./addFavourites'),
      ({ addFavourites }) => addFavourites(services, favourites),
    );
}
