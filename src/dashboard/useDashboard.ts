import type { Dashboard } from '../core/board/dashboard';
import type { Hub } from '../core/hub';
import { useHub } from '../ui/appContext';

export const useDashboard = (): Dashboard => (useHub() as Hub & { dashboard: Dashboard }).dashboard;
