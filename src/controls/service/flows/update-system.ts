export { default } from './update-firmware';
