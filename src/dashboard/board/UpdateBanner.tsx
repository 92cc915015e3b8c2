// Nothing yet.
import type { ReactNode } from 'react';

const UpdateBanner: () => ReactNode = () => null;
export default UpdateBanner;
