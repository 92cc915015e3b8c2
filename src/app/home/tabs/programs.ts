export { default } from '../../../features/lists/ProgrammesPage';
