// Nothing yet.
import type { ReactNode } from 'react';

const SearchButton: (props: { id: string }) => ReactNode = () => null;
export default SearchButton;
