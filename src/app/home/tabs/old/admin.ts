export { default } from '../../../../features/admin/OldAdminTab';
