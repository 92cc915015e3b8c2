import type { AccessPointFaults } from './accessPoint';
import type { Cloud } from './cloud';
import type { Push } from './pushes';
import type { Trouble } from './troubles';

export type Control =
  | { do: 'fail'; route: string; trouble: Trouble }
  | { do: 'calls' }
  | { do: 'missed' }
  | { do: 'stopStreams' }
  | { do: 'startStreams' }
  | { do: 'offerVersion'; version: string }
  | ({ do: 'setAccessPoint' } & AccessPointFaults)
  | { do: 'offerNewCabinet'; to: string }
  | { do: 'push'; to: string; push: Push };

/** Carries out an order that a browser test sends by POST /control. */
export function control(cloud: Cloud, order: Control): unknown {
  switch (order.do) {
    case 'fail':
      return cloud.fail(order.route, order.trouble);
    case 'calls':
      return cloud.calls;
    case 'missed':
      return cloud.missed;
    case 'stopStreams':
      cloud.streams.isStopped = true;
      return cloud.streams.closeAll();
    case 'startStreams':
      cloud.streams.isStopped = false;
      return undefined;
    case 'offerVersion':
      cloud.appVersion = order.version;
      return undefined;
    case 'setAccessPoint':
      cloud.accessPoint.faults = order;
      return undefined;
    case 'offerNewCabinet':
      for (const account of cloud.accounts.filter(({ email }) => email === order.to)) {
        account.isOfferedMove = true;
        account.cabinets = [...new Set([...account.cabinets, 'new' as const])];
      }
      return undefined;
    case 'push':
      for (const account of cloud.accounts) if (account.email === order.to) cloud.pushes.send(account, order.push);
  }
}
