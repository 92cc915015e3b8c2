// Nothing yet.
import type { ReactNode } from 'react';

const CloudMark: () => ReactNode = () => null;
export default CloudMark;
