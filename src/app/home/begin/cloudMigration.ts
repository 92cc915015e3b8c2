import type { Services } from '../../../ui/services';

/** Asks what the cloud has changed while it moved the user's controllers. Guests have moved nothing. */
export default function beginCloudMigration({ app, hub }: Services): (() => void) | undefined {
  if (app.session.isDemo || app.settings.current.localSystemUrl) return undefined;
  hub.cloudMigration.start();
  return () => hub.cloudMigration.close();
}
