import type { Dashboard } from '../../core/board/dashboard';
import { useHub } from '../../ui/appContext';

export const useDashboard = (): Dashboard => useHub().dashboard;
