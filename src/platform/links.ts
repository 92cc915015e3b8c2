/** Deep links: the one that started the app and all later ones, each delivered once, as a full URL. */
export interface Links {
  listen(onLink: (link: string) => void): () => void;
}
