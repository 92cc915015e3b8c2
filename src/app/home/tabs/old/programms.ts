export { default } from '../../../../old/lists/OldProgrammesPage';
