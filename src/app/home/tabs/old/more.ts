export { default } from '../../../../features/more/old/OldMorePage';
