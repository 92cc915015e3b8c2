import type { CloudObject } from '../../objects/cloudObject';

/** Rows about an object that can only be read. */
export interface RowGroup {
  title?: string;
  rows: {
    title: string;
    value: string;
    detail?: string;
    canCopy?: boolean;
    /** The object that the row speaks of, and opens. */
    object?: CloudObject;
    id?: string;
  }[];
}
