import { Access, type Connection } from '../../src/core/api/access';
import { Foreground } from '../../src/core/api/foreground';
import { NewCabinetClient } from '../../src/core/api/newCabinet';
import { OldCabinetClient } from '../../src/core/api/oldCabinet';
import { Transport } from '../../src/core/api/transport';
import { OperationLog } from '../../src/core/log/operationLog';
import { browserHttp } from '../../src/platform/http';

function connect(connection: Connection) {
  const access = new Access();
  access.switchTo(connection);
  const transport = new Transport(browserHttp, access, new OperationLog());
  const foreground = new Foreground({ isActive: true });
  const reports = { notice() {}, tokenRefused() {}, accountMoved() {} };
  return {
    newCabinet: new NewCabinetClient(access, transport, foreground, reports),
    oldCabinet: new OldCabinetClient(access, transport, foreground, reports),
  };
}

Object.assign(window, { connect });
export type Connect = typeof connect;
