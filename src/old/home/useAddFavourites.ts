import { useServices } from '../../ui/services';
import type { Favourites } from './favourites';

/** Returns a function that lets the user add objects to the board. */
export function useAddFavourites(favourites: Favourites): () => Promise<void> {
  const services = useServices();
  return async () => {
    const { navigator } = services;
    const { top } = navigator;
    const { addFavourites } = await import('./addFavourites');
    // While the code loads, the user may open something else, or tap again.
    if (navigator.top === top) await addFavourites(services, favourites);
  };
}
