import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Takes over what has changed elsewhere, once for each change. A plain effect would take it over again, and with it
 * undo what the user has done since, when a page that lay over this one has gone: then all effects run anew.
 */
export function useNews(take: () => void, news: readonly unknown[]): void {
  const taken = useRef(news);
  const takeNow = useEffectEvent(take);
  useEffect(() => {
    if (news.every((one, at) => Object.is(one, taken.current[at]))) return;
    taken.current = news;
    takeNow();
  });
}
