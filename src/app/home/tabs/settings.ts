export { default } from '../../../features/more/SettingsPage';
