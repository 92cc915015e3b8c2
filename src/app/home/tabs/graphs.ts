export { default } from '../../../charts/boards/GraphBoardsPage';
