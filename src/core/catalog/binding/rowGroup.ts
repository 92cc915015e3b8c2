import type { CloudObject } from '../../objects/cloudObject';

/** A group of read-only rows about an object. */
export interface RowGroup {
  title?: string;
  rows: {
    title: string;
    value: string;
    /** Shown under the value. */
    detail?: string;
    /** Shown under the title. */
    description?: string;
    canCopy?: boolean;
    /** The object that a tap on the row opens. */
    object?: CloudObject;
    id?: string;
  }[];
}
