export { default } from '../../../../dashboard/oldLists/OldProgrammesPage';
