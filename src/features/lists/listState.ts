/** The marks by which a list can be narrowed down with one tap; of several in an address the first counts. */
const marks = ['attention', 'favorite', 'hidden'] as const;
export type Mark = (typeof marks)[number];

export interface Order {
  by: 'name' | 'connection';
  isDescending: boolean;
}

/** What the user has chosen to see of a list. */
export interface ListState {
  /** One row for each object; otherwise they stand under their systems. */
  isFlat: boolean;
  mark?: Mark;
  search: string;
  /** Of the flat list; the cloud's own order when undefined. */
  order?: Order;
}

export type Address = Readonly<Record<string, string>>;

/** How a list starts: as the query of its address says, "?display_type=flat&attention=1". */
export function readState(address: Address, isFlat: boolean): ListState {
  const { display_type, text = '', order_by: by, order } = address;
  return {
    isFlat: ['flat', 'hierarchy'].includes(display_type!) ? display_type === 'flat' : isFlat,
    mark: marks.find((mark) => mark in address),
    search: text,
    order: by === 'name' || by === 'connection' ? { by, isDescending: order === 'desc' } : undefined,
  };
}

/** The query from which a list starts in this state; a view that it starts with anyway goes without saying. */
export function writeState({ isFlat, mark, search, order }: ListState, isUsuallyFlat: boolean): Address {
  return {
    ...(isFlat !== isUsuallyFlat && { display_type: isFlat ? 'flat' : 'hierarchy' }),
    ...(mark && { [mark]: '1' }),
    ...(search && { text: search }),
    ...(order && { order_by: order.by, order: order.isDescending ? 'desc' : 'asc' }),
  };
}

/** The states that an address asks for. */
export function readStatuses({ state_statuses = '' }: Address): string[] {
  return state_statuses
    .split(',')
    .filter((part) => part.trim() && Number.isFinite(Number(part)))
    .map((part) => String(Number(part)));
}

/** The same key once more turns the order round; none is the cloud's own order. */
export function nextOrder(order: Order | undefined, by?: Order['by']): Order | undefined {
  return by && { by, isDescending: order?.by === by && !order.isDescending };
}
