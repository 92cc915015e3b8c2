export { default } from '../../../features/admin/AdminTab';
