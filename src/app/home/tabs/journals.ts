export { default } from '../../../features/journals/JournalsPage';
