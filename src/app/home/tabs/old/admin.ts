export { default } from '../../../../features/admin/old/OldAdminTab';
