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

interface OpenedPdf {
  document: PDFDocumentProxy;
  /** The aspect ratio of the first page, used for all pages. */
  aspectRatio: number;
}

/** Renders the pages of a PDF, which a phone's web view can't show by itself. */
export default function PdfPages({ file }: { file: File }) {
  const [openedPdf, setOpenedPdf] = useState<OpenedPdf>();
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    let isOver = false;
    let stopLoading = () => {};
    const openPdf = async () => {
      const task = getDocument({ data: await file.arrayBuffer() });
      stopLoading = () => void task.destroy();
      if (isOver) return stopLoading();
      const document = await task.promise;
      const { width, height } = (await document.getPage(1)).getViewport({ scale: 1 });
      if (!isOver) setOpenedPdf({ document, aspectRatio: width / height });
    };
    openPdf().catch((failure: unknown) => {
      if (isOver) return;
      logLine(`PDF not shown: ${failure}`);
      setFailed(true);
    });
    return () => {
      isOver = true;
      stopLoading();
    };
  }, [file]);
  if (hasFailed) return <EmptyState icon="alert" title={translate('manual.notShown')} />;
  if (!openedPdf) return <Skeleton kind="list" />;
  const { document, aspectRatio } = openedPdf;
  return (
    <div className={styles.pages}>
      {Array.from({ length: document.numPages }, (_, at) => (
        <PdfPage key={at} document={document} number={at + 1} aspectRatio={aspectRatio} />
      ))}
    </div>
  );
}

/** Rendered only in or near the viewport, since a long document would fill the phone's memory. */
function PdfPage({ document, number, aspectRatio }: OpenedPdf & { number: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => setNear(entry!.isIntersecting), { rootMargin: '100%' });
    observer.observe(canvas.current!);
    return () => observer.disconnect();
  }, []);
  useEffect(() => {
    const canvasElement = canvas.current!;
    if (!isNear) return;
    let stopDrawing = () => {};
    const draw = async () => {
      const page = await document.getPage(number);
      const { width } = page.getViewport({ scale: 1 });
      const viewport = page.getViewport({ scale: (canvasElement.clientWidth * devicePixelRatio) / width });
      canvasElement.width = viewport.width;
      canvasElement.height = viewport.height;
      const task = page.render({ canvas: canvasElement, viewport });
      stopDrawing = () => task.cancel();
      await task.promise;
    };
    draw().catch((failure: unknown) => logLine(`Page ${number} not drawn: ${failure}`));
    return () => {
      stopDrawing();
      canvasElement.width = canvasElement.height = 0;
    };
  }, [document, number, isNear]);
  return (
    <canvas
      ref={canvas}
      className={styles.page}
      style={{ aspectRatio, '--ratio': aspectRatio }}
      role="img"
      aria-label={translate('manual.page', number)}
    />
  );
}
