export { default } from '../../../dashboard/lists/ProgrammesPage';
