import { Skeleton } from '../../ui/states/Skeleton';

export const SettingsSkeleton = () => <Skeleton kind="settings" rows={5} />;
