export { default } from '../../../../old/lists/OldDevicesPage';
