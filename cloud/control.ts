import type { Cloud } from './cloud';
import type { Trouble } from './troubles';

export type Control =
  | { do: 'fail'; route: string; trouble: Trouble }
  | { do: 'calls' }
  | { do: 'missed' }
  | { do: 'closeStreams' };

/** What a browser test asks of the cloud by POST /control. */
export function control(cloud: Cloud, order: Control): unknown {
  switch (order.do) {
    case 'fail':
      return cloud.fail(order.route, order.trouble);
    case 'calls':
      return cloud.calls;
    case 'missed':
      return cloud.missed;
    case 'closeStreams':
      return cloud.streams.closeAll();
  }
}
