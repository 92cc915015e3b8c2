/** The phone's or the browser's "Back". */
export interface BackControl {
  /** One listener, the navigator; returns the end of listening. */
  listen(onBack: () => void): () => void;
}
