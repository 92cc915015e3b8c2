/** The marks to filter by with one tap. If an address has several, the first of these applies. */
const marks = ['attention', 'favorite', 'hidden'] as const;
export type Mark = (typeof marks)[number];

export interface Order {
  by: 'name' | 'connection';
  isDescending: boolean;
}

/** The user's view, filters and order of a list. */
export interface ListState {
  /** Whether the list is flat; otherwise, objects are below their controllers. */
  isFlat: boolean;
  mark?: Mark;
  search: string;
  /** The order of the flat list; undefined for the cloud's own order. */
  order?: Order;
}

export type Address = Readonly<Record<string, string>>;

/** Reads the initial state of a list from the query of its address: "?display_type=flat&attention=1". */
export function readState(address: Address, isFlat: boolean): ListState {
  const { display_type, text = '', order_by: by, order } = address;
  return {
    isFlat: ['flat', 'hierarchy'].includes(display_type!) ? display_type === 'flat' : isFlat,
    mark: marks.find((mark) => mark in address),
    search: text,
    order: by === 'name' || by === 'connection' ? { by, isDescending: order === 'desc' } : undefined,
  };
}

/** Writes a state as the query that restores it. */
export function writeState({ isFlat, mark, search, order }: ListState): Address {
  return {
    display_type: isFlat ? 'flat' : 'hierarchy',
    ...(mark && { [mark]: '1' }),
    ...(search && { text: search }),
    ...(order && { order_by: order.by, order: order.isDescending ? 'desc' : 'asc' }),
  };
}

/** The states that an address filters by. */
export function readStatuses({ state_statuses = '' }: Address): string[] {
  return state_statuses
    .split(',')
    .filter((part) => part.trim() && Number.isFinite(Number(part)))
    .map((part) => String(Number(part)));
}

/** The order after a choice of sort key: the current key reverses it, none resets it. */
export function nextOrder(order: Order | undefined, by?: Order['by']): Order | undefined {
  return by && { by, isDescending: order?.by === by && !order.isDescending };
}
