/** Whether the app is in front. Observable. */
export interface Lifecycle {
  readonly isActive: boolean;
}
