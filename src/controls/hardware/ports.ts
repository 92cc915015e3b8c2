/** A controller's hardware version, such as "3.3". */
export type ModelLine = '3.0' | '3.1' | '3.2' | '3.3' | '4.0' | 'PRO' | 'Vudez' | 'Varno' | '';

export type BoardName = 'lora' | '4.0' | 'older';

export interface Port {
  id: string;
  label: string;
  /** `type` and `address` match "connection.port" and "connection.address" of devices. */
  type: number;
  address: number;
  side: 'front' | 'back';
  /** The position on the drawing, which is 1910 wide. */
  x: number;
  y: number;
}

export interface Board {
  name: BoardName;
  height: number;
  ports: readonly Port[];
}

export const boardWidth = 1910;

export function boardOf(line: string): Board {
  if (line === 'Vudez' || line === 'Varno') return boards.lora;
  return line === '4.0' ? boards['4.0'] : boards.older;
}

type Socket = [id: string, label: string, type: number, address: number];

const sensorSockets = [1, 2, 3, 4, 5].map((number): Socket => [`d${number}`, `Д${number}`, 1, number]);
const extSocket: Socket = ['ext', 'ДОП', 9, 0];
const radioSocket: Socket = ['radio', 'Радио', 10, 0];
const loraSocket: Socket = ['lora', 'LoRa', 11, 0];
const backSockets: readonly Socket[] = [
  ['power', 'ПИТ', 6, 0],
  ['t1', 'Т1', 2, 1],
  ['t2', 'Т2', 2, 2],
  ['t3', 'Т3/КЛ', 2, 3],
  ['relay1', 'ABC', 4, 1],
  ['relay2', 'DEF', 4, 2],
  ['relay3', 'GHI', 4, 3],
];

const boards: Readonly<Record<BoardName, Board>> = {
  lora: board('lora', 660, [sensorSockets[0]!, radioSocket, loraSocket, extSocket]),
  '4.0': board('4.0', 528, [...sensorSockets, radioSocket, extSocket]),
  older: board('older', 528, [...sensorSockets, radioSocket, extSocket]),
};

/** Places the sockets in a row along the lower edge of both sides. */
function board(name: BoardName, height: number, front: readonly Socket[]): Board {
  const placeSockets = (side: Port['side'], sockets: readonly Socket[]) =>
    sockets.map(([id, label, type, address], at) => {
      const x = 160 + (at * 1590) / (sockets.length - 1);
      return { id, label, type, address, side, x, y: height - 115 };
    });
  return { name, height, ports: [...placeSockets('front', front), ...placeSockets('back', backSockets)] };
}
