/** Rows about an object that can only be read. */
export interface RowGroup {
  title?: string;
  rows: {
    title: string;
    value: string;
    detail?: string;
    canCopy?: boolean;
  }[];
}
