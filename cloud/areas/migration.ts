/*
 * Plays the move of data from an old cabinet, with the same routes for each kind of data. A POST
 * makes one task for each requested system, timers take the tasks from pending through processing
 * to completed or failed, and the GET routes let a client follow them by asking again. The data
 * itself is moved when the second timer fires, by the function that belongs to the kind. A
 * separate part reports on controllers and doesn't depend on these tasks.
 */
import type { Json, JsonMap } from '../../src/core/json/json';
import { type Account, perAccount } from '../accounts';
import { type AnswerMap, idsIn, refuse } from '../answers';
import type { Cloud } from '../cloud';
import { moveTiles } from './board';
import { moveTables } from './monitoring';
import { moveProject } from './projects';

/**
 * The keys serve three purposes: they are the values of `Kind`, the first part of each route, and
 * the name under which the answer for systems tells whether the data has been moved.
 */
const moveByKind = {
  widgets: moveTiles,
  projects: moveProject,
  monitoring: moveTables,
  // `veraAsFriend` is declared further down, which works because this body runs only after the
  // module has loaded.
  sharing: ({ home }: Account, system: number) => home.share(system, veraAsFriend, 2),
};
type Kind = keyof typeof moveByKind;
const kinds = Object.keys(moveByKind) as Kind[];
const veraAsFriend = 502;

/** How long a task is pending, and then processed. */
const taskStepTime = 4000;
const minute = 60_000;

interface Task {
  id: number;
  system_id: number;
  status: 'pending' | 'processing' | 'completed' | 'failed';
}
interface Migration {
  tasks: Task[];
  alerts: AnswerMap[];
  /** Whether the user has refused to move the data. Only sharing can be refused. */
  isDeclined: boolean;
}

const isActive = ({ status }: Task) => status === 'pending' || status === 'processing';
const isEmpty = (params: JsonMap) => !Object.keys(params).length;

/** Routes that move data from the old cabinet, system by system and separately for each kind. */
export function migration(cloud: Cloud) {
  for (const kind of kinds) {
    // Made inside the loop, so an account has a separate state for each kind: a running move of
    // widgets doesn't block one of projects.
    const migrationOf = perAccount((): Migration => ({ tasks: [], alerts: [], isDeclined: false }));
    const path = `${kind}/ze2_migration`;
    /** Only lists of widgets come in pages. */
    const pageOf = <T>(list: readonly T[], params: JsonMap): T[] => {
      // The names must match exactly: widgets need both limit and offset, other kinds accept
      // neither. The defaults below thus serve the other kinds, which get their whole list.
      const expectedNames = kind === 'widgets' ? 'limit,offset' : '';
      if (Object.keys(params).toSorted().join() !== expectedNames) throw refuse('invalidParameters');
      const { offset = 0, limit = list.length } = params;
      // With offset 20 and limit 10, this gives positions 20 to 29. A range past the end gives an
      // empty list.
      return list.slice(Number(offset), Number(offset) + Number(limit));
    };

    cloud.newCabinet('GET', `${path}/systems`, ({ user }) => {
      // `every` is true for an empty list, so without the test of the length sharing would count
      // as moved before it began. One failed task keeps sharing unmoved.
      const { tasks, isDeclined } = migrationOf(user);
      // Sharing counts as moved only when all its tasks are completed, all other data as soon as they have begun
      const isMoved = tasks.length > 0 && (kind !== 'sharing' || tasks.every(({ status }) => status === 'completed'));
      const systems = [...user.home.fromOldCabinet].map((id) => user.home.objects.get(id)!);
      return {
        systems: systems.map(({ id, name, serial_number }) => ({ id, name, serial_number })),
        [kind]: isMoved || isDeclined,
      };
    });
    // The copies keep the answer as it was at the request, while timers go on changing the tasks
    // themselves.
    cloud.newCabinet('GET', `${path}/tasks`, ({ user, params }) =>
      pageOf(migrationOf(user).tasks, params).map((task) => ({ ...task })),
    );
    cloud.newCabinet('GET', `${path}/alerts`, ({ user, params }) => pageOf(migrationOf(user).alerts, params));

    cloud.newCabinet('POST', path, ({ user, params: { system_ids, ...unknownParams } }) => {
      const ids = idsIn(system_ids);
      const migration = migrationOf(user);
      const { fromOldCabinet } = user.home;
      // The length needs a test of its own, since `every` would let an empty list pass.
      if (!ids.length || !isEmpty(unknownParams) || !ids.every((id) => fromOldCabinet.has(id)))
        return refuse('invalidParameters');
      // Timers of active tasks still hold this state, so a new move has to wait until they have
      // all ended. After that a further POST is accepted and starts with fresh tasks and alerts.
      if (migration.isDeclined || migration.tasks.some(isActive)) return refuse('nothingToChange');
      migration.alerts = [];
      // Task ids are positions in the request, counted from 1: the systems 7 and 9 become tasks 1
      // and 2.
      migration.tasks = ids.map((system, at): Task => ({ id: at + 1, system_id: system, status: 'pending' }));
      for (const task of migration.tasks) runTask(user, kind, migration, task);
      return {};
    });
    if (kind === 'sharing')
      cloud.newCabinet('POST', `${path}/decline`, ({ user, params }) => {
        const migration = migrationOf(user);
        // Declining is possible only before the first move, because ended tasks stay in the list
        // too. Nothing here takes it back, and from then on a POST is refused.
        if (!isEmpty(params) || migration.tasks.length) return refuse('invalidParameters');
        migration.isDeclined = true;
        return {};
      });
  }
  cloudReports(cloud);
}

/** Runs a task. Only the task of the user's second system fails. */
function runTask(user: Account, kind: Kind, migration: Migration, task: Task) {
  // A set keeps the order of insertion, so this takes the second id. With fewer than two systems
  // it is undefined, and no task fails.
  const [, failingSystem] = user.home.fromOldCabinet;
  // Both timers start now, the first for 4 seconds and the second for 8, so all tasks of a request
  // run side by side.
  setTimeout(() => (task.status = 'processing'), taskStepTime);
  setTimeout(() => {
    if (task.system_id === failingSystem) {
      task.status = 'failed';
      migration.alerts.push(alertOf(user, kind, task, migration.alerts.length + 1));
    } else {
      // Moves the data first, so a task is marked as completed only if moving it didn't throw.
      moveByKind[kind](user, task.system_id);
      task.status = 'completed';
    }
  }, 2 * taskStepTime);
}

/** The reason why a task has failed. */
function alertOf({ home }: Account, kind: Kind, { system_id: systemId }: Task, id: number): AnswerMap {
  // The type demands an entry for each kind, so a new kind doesn't compile until its details are
  // given here.
  const details: Readonly<Record<Kind, AnswerMap>> = {
    widgets: {},
    projects: { project_name: `${String(home.objects.get(systemId)?.name)}, ground floor` },
    monitoring: { table_name: 'Temperatures' },
    sharing: { email: 'vera@home.test' },
  };
  // `created_at` is UTC without fraction or zone: '2026-03-04T09:00:00.000Z' becomes '2026-03-04
  // 09:00:00'.
  return {
    id,
    message: 'The object is no longer there',
    ze2_object_id: 11_045,
    ze2_object_name: 'Old pump',
    system_id: systemId,
    created_at: new Date().toISOString().slice(0, 19).replace('T', ' '),
    details: { ...details[kind], count: 1 },
  };
}

/** Reports on controllers that the cloud itself has moved, with a message for each setting that differs now. */
function cloudReports(cloud: Cloud) {
  // `startedAt` is the moment when this state is made, and `hidden` holds ids of messages, not of
  // systems.
  const reportStateOf = perAccount(({ home }) => ({
    startedAt: Date.now(),
    hidden: new Set<Json>(),
    systems: [...home.fromOldCabinet].map((id) => home.objects.get(id)!),
  }));
  const messages: readonly [code: string, path: string][] = [
    ['unsupported_setting', 'settings.users.3.name'],
    ['unsupported_setting', 'settings.horn.melody'],
    ['invalid_unit', 'customization.unit'],
    ['scale_precision_reduced', 'settings.measurements.20'],
    ['existing_value_preserved', 'settings.notifications.max'],
  ];
  cloud.newCabinet('GET', 'users/ze2_migration/cloud', ({ user }) => {
    const { startedAt, hidden, systems } = reportStateOf(user);
    return systems.map((system, at) => {
      // The first system is done at once. Those after it are in work until a minute after
      // `startedAt`, and have an empty report until then.
      const isWorking = at > 0 && Date.now() - startedAt < minute;
      const devices = [...user.home.objects.values()].filter((object) => object.parent_id === system.id);
      // The first system gets all five messages, the second the last four, and so on. `index`
      // counts from 0 in the shortened list, so system 12 has the ids '12-1', '12-2' and so forth.
      // They are the same at each request, which hiding relies on.
      const systemMessages = messages.slice(at).map(([code, path], index): AnswerMap => {
        // Messages about users belong to the system; the others go to its devices in turn. Without
        // devices, `index % 0` is NaN, the lookup gives undefined, and the system takes their
        // place.
        const object = path.startsWith('settings.users') ? system : (devices[index % devices.length] ?? system);
        const id = `${String(system.id)}-${index + 1}`;
        return { id, code, path, object_id: object.id, object_type: object.type, name: object.name };
      });
      return {
        system_id: system.id,
        system_type: system.type,
        system_name: String(system.name).replaceAll('&', '&amp;'),
        status: isWorking ? 'processing' : 'done',
        report: isWorking ? [] : systemMessages.filter(({ id }) => !hidden.has(id as string)),
      };
    });
  });
  cloud.newCabinet('POST', 'users/ze2_migration/cloud/hide', ({ user, params: { ids, ...unknownParams } }) => {
    // Takes 1 to 500 ids, all of them text. They aren't compared with the messages, so an unknown
    // id is accepted and hides nothing.
    const isValid =
      Array.isArray(ids) && ids.length > 0 && ids.length <= 500 && ids.every((id) => typeof id === 'string');
    if (!isValid || !isEmpty(unknownParams)) return refuse('invalidParameters');
    for (const id of ids) reportStateOf(user).hidden.add(id);
    return {};
  });
}
