export { default } from '../../../features/lists/DevicesPage';
