export { default } from '../../../dashboard/lists/DevicesPage';
