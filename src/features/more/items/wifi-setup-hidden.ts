export { default } from './wifi-setup';
