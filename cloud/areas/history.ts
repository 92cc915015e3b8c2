import type { JsonMap } from '../../src/core/json/json';
import { pageOf, refuse } from '../answers';
import type { Cloud } from '../cloud';
import { statusOf } from '../selection';

const step = 10 * 60;
const day = 24 * 3600;
const now = () => Math.floor(Date.now() / 1000);

/** A reading that depends on nothing but the object and the moment, so that every page tells the same. */
function readingAt(object: JsonMap, time: number): number {
  const id = Number(object.id);
  const usual = Number((object.state as JsonMap | undefined)?.value ?? 20);
  return Math.round(10 * (usual + 2 * Math.sin((2 * Math.PI * time) / day) + 0.5 * Math.sin(time / 3000 + id))) / 10;
}

/** What objects have measured, and what has happened to them. */
export function history(cloud: Cloud) {
  cloud.newCabinet('GET', 'telemetry', ({ user, params }) => {
    const object = user.home.objects.get(Number(params.object_id));
    if (!object) return refuse(5011);
    const end = Math.min(Number(params.end ?? now()), now());
    const begin = Number(params.raraz ?? end - day);
    const lines = String(params.line_index ?? '1,2')
      .split(',')
      .map(Number);
    const points = [];
    for (let time = Math.ceil(begin / step) * step; time <= end; time += step) {
      if (lines.includes(1))
        points.push({ created_at: time, line_index: 1, value: readingAt(object, time), status: null });
      if (lines.includes(2) && time % (6 * step) === 0)
        points.push({ created_at: time, line_index: 2, value: null, status: statusOf(object) });
    }
    if (params.order !== 'asc') points.reverse();
    const { shown, pagination } = pageOf(points, params);
    return { content: { points: shown, pagination } };
  });

  cloud.newCabinet('GET', 'journal', ({ user, params }) => {
    const end = Math.min(Number(params.time_range_end ?? now()), now());
    const begin = Number(params.time_range_begin ?? end - 7 * day);
    const wanted = params.object_ids === undefined ? undefined : String(params.object_ids).split(',').map(Number);
    const objects = [...user.home.objects.values()].filter(({ id }) => !wanted || wanted.includes(Number(id)));
    const text = String(params.text ?? '').toLowerCase();
    const events = [];
    for (let time = Math.ceil(begin / 3600) * 3600; objects.length && time <= end; time += 3600) {
      const object = objects[(time / 3600) % objects.length]!;
      const event = {
        created_at: time,
        event_code: 1,
        text: `${object.name}: the state has changed`,
        object: { id: object.id, name: object.name, type: object.type },
        initiator: null,
        payload: { status: statusOf(object) },
      };
      if (event.text.toLowerCase().includes(text)) events.push(event);
    }
    if (params.sort !== 'asc') events.reverse();
    const { shown, pagination } = pageOf(events, params);
    return { content: { journal: shown, time_range: { begin, end }, pagination } };
  });
}
