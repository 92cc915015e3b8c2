import { Skeleton } from '../../ui/states/Skeleton';

export const Waiting = () => <Skeleton kind="settings" rows={5} />;
