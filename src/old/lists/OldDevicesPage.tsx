import { AddMenu } from './AddMenu';
import { OldListPage } from './OldListPage';

export default function OldDevicesPage() {
  return <OldListPage kind="devices" action={<AddMenu />} />;
}
