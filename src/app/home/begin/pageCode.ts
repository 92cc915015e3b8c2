import { prepareRecordWindow } from '../../../controls/old/showRecord';
import { prepareObjectPage } from '../../../controls/showObject';
import { preload } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';
import { fixedScreens, screens } from '../screens';

/** A pause between two pages, in which taps are handled. In milliseconds. */
const pagePause = 300;

/** Preloads the code of the tabs' pages one by one, so that the first tap on a tab doesn't wait for it. */
export default function fetchPageCode({ app }: Services): () => void {
  const isOld = app.access.cabinet === 'old';
  const pages = isOld
    ? [fixedScreens.devices, fixedScreens.programms, fixedScreens.more]
    : [screens.devices, screens.programs, screens.settings];
  let isOver = false;
  const fetchAll = async () => {
    for (const page of pages) {
      if (isOver) return;
      if (page) await preload(page);
      await new Promise((resolve) => setTimeout(resolve, pagePause));
    }
    if (isOver) return;
    if (isOld) prepareRecordWindow();
    else prepareObjectPage();
  };
  void fetchAll();
  return () => {
    isOver = true;
  };
}
