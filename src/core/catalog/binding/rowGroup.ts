import type { CloudObject } from '../../objects/cloudObject';

/** A group of read-only rows about an object. */
export interface RowGroup {
  title?: string;
  rows: {
    title: string;
    value: string;
    detail?: string;
    canCopy?: boolean;
    /** The object that a tap on the row opens. */
    object?: CloudObject;
    id?: string;
  }[];
}
