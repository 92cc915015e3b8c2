export { default } from '../../../../features/more/OldMorePage';
