/** The URL path of the bottom page in the navigation stack, such as "/devices". */
export interface Address {
  /** The address that the app was opened with. */
  readonly initialAddress: string;
  show(address: string): void;
}
