// Version 5, since later ones need newer web views than the app does. Scanners report CVE-2026-16633 for it, which
// affects only the scripts of a document; these aren't run here.
import { getDocument, GlobalWorkerOptions, type PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
// oxlint-disable-next-line import/default -- the build makes the address
import worker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url';
import { useEffect, useRef, useState } from 'react';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './manual.module.css';

GlobalWorkerOptions.workerSrc = worker;

interface Opened {
  document: PDFDocumentProxy;
  /** The aspect ratio of the first page, used for all pages. */
  shape: number;
}

/** Renders the pages of a PDF, which a phone's web view can't show by itself. */
export default function PdfPages({ file }: { file: File }) {
  const [opened, setOpened] = useState<Opened>();
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    let isOver = false;
    let end = () => {};
    const open = async () => {
      const task = getDocument({ data: await file.arrayBuffer() });
      end = () => void task.destroy();
      if (isOver) return end();
      const document = await task.promise;
      const { width, height } = (await document.getPage(1)).getViewport({ scale: 1 });
      if (!isOver) setOpened({ document, shape: width / height });
    };
    open().catch((failure: unknown) => {
      if (isOver) return;
      logLine(`PDF not shown: ${failure}`);
      setFailed(true);
    });
    return () => {
      isOver = true;
      end();
    };
  }, [file]);
  if (hasFailed) return <EmptyState icon="alert" title={translate('manual.notShown')} />;
  if (!opened) return <Skeleton kind="list" />;
  const { document, shape } = opened;
  return (
    <div className={styles.pages}>
      {Array.from({ length: document.numPages }, (_, at) => (
        <PdfPage key={at} document={document} number={at + 1} shape={shape} />
      ))}
    </div>
  );
}

/** Rendered only in or near the viewport, since a long document would fill the phone's memory. */
function PdfPage({ document, number, shape }: Opened & { number: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => setNear(entry!.isIntersecting), { rootMargin: '100%' });
    observer.observe(canvas.current!);
    return () => observer.disconnect();
  }, []);
  useEffect(() => {
    const place = canvas.current!;
    if (!isNear) return;
    let end = () => {};
    const draw = async () => {
      const page = await document.getPage(number);
      const { width } = page.getViewport({ scale: 1 });
      const viewport = page.getViewport({ scale: (place.clientWidth * devicePixelRatio) / width });
      place.width = viewport.width;
      place.height = viewport.height;
      const task = page.render({ canvas: place, viewport });
      end = () => task.cancel();
      await task.promise;
    };
    draw().catch((failure: unknown) => logLine(`Page ${number} not drawn: ${failure}`));
    return () => {
      end();
      place.width = place.height = 0;
    };
  }, [document, number, isNear]);
  return (
    <canvas
      ref={canvas}
      className={styles.page}
      style={{ aspectRatio: shape }}
      role="img"
      aria-label={translate('manual.page', number)}
    />
  );
}
