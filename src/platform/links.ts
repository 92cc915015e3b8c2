/** The link that started the app and those that come later, each handed out once, as a whole address. */
export interface Links {
  listen(onLink: (link: string) => void): () => void;
}
