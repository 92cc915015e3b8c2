const pageSize = [595, 842] as const;
const escaped = (text: string) => text.replaceAll(/[\\()]/g, String.raw`\$&`);

/** Creates a PDF with a page for each list of lines, the first of which is the heading. Only ASCII text works. */
export function smallPdf(pages: readonly (readonly string[])[]): Uint8Array<ArrayBuffer> {
  const pageIds = pages.map((_, at) => 4 + 2 * at);
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pageIds.map((id) => `${id} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...pages.flatMap(([heading = '', ...lines], at) => {
      const content = [
        `BT /F1 26 Tf 60 760 Td (${escaped(heading)}) Tj /F1 14 Tf 0 -44 Td 22 TL`,
        ...lines.map((line) => `(${escaped(line)}) Tj T*`),
        'ET',
      ].join('\n');
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${pageSize.join(' ')}] /Contents ${pageIds[at]! + 1} 0 R ` +
          '/Resources << /Font << /F1 3 0 R >> >> >>',
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ];
    }),
  ];
  let text = '%PDF-1.4\n';
  const offsets = objects.map((object, at) => {
    const offset = text.length;
    text += `${at + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
  return new TextEncoder().encode(
    `${text}${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`,
  );
}
