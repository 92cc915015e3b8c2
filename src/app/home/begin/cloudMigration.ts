import type { Services } from '../../../ui/services';

/** Asks what the cloud has changed in migrating the user's controllers. Demo accounts are never migrated. */
export default function beginCloudMigration({ app, hub }: Services): (() => void) | undefined {
  if (app.session.isDemo || app.settings.current.localSystemUrl) return undefined;
  hub.cloudMigration.start();
  return () => hub.cloudMigration.close();
}
