import type { App } from './app';
import { Commands } from './api/commands';
import { Projects } from './api/projects';
import { Lists } from './lists/lists';
import { Streams } from './realtime/eventStream';
import { UserSettings } from './settings/userSettings';

/** The services of one sign-in. */
export class Hub {
  readonly streams: Streams;
  readonly commands: Commands;
  readonly projects: Projects;
  readonly lists: Lists;
  readonly userSettings: UserSettings;

  constructor({ platform, newCabinet, oldCabinet, access, operations, settings }: App) {
    const { http, lifecycle } = platform;
    this.streams = new Streams({ http, newCabinet, access, lifecycle, operations });
    this.commands = new Commands(oldCabinet);
    this.projects = new Projects(newCabinet);
    this.lists = new Lists(this.streams);
    this.userSettings = new UserSettings(
      {
        read: () => newCabinet.accountRequest('users/settings', { method: 'GET' }),
        change: (patch) => newCabinet.v3Call('users/settings', 'PATCH', patch),
      },
      () => access.epoch,
      settings,
    );
  }

  close(): void {
    this.streams.stopAll();
  }
}
