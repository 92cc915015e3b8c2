export { default } from '../../../features/monitoring/MonitoringPage';
