export { default } from '../../../../old/home/OldMainPage';
