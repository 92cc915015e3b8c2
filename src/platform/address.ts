/** The address shown for the app's bottom page, "/devices" for example. */
export interface Address {
  /** The address that the app was opened with. */
  readonly first: string;
  show(address: string): void;
}
