/** The phone's or the browser's "Back". */
export interface BackControl {
  /** Has one listener, the navigator. Returns the function that unsubscribes. */
  listen(onBack: () => void): () => void;
}
