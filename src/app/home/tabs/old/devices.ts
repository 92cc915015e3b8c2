export { default } from '../../../../dashboard/oldLists/OldDevicesPage';
