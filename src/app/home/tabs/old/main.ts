export { default } from '../../../../dashboard/favourites/OldMainPage';
