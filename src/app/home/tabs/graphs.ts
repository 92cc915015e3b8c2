export { default } from '../../../features/graphs/GraphBoardsPage';
