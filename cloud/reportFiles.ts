import { smallPdf } from './smallPdf';
import { smallZip } from './smallZip';

/** A report as people read it: a heading, then rows of cells. */
export interface ReportTable {
  title: string;
  rows: string[][];
}

const xml = (text: string) => `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>${text}`;
const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
const schemas = 'http://schemas.openxmlformats.org';

/** An office document with one main part. */
function officeFile(
  mainPart: string,
  type: string,
  content: string,
  moreFiles: Record<string, string> = {},
  moreOverrides = '',
) {
  const overrides = `<Override PartName="/${mainPart}" ContentType="application/vnd.openxmlformats-officedocument.${type}.main+xml"/>${moreOverrides}`;
  return smallZip({
    '[Content_Types].xml': xml(
      `<Types xmlns="${schemas}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>${overrides}</Types>`,
    ),
    '_rels/.rels': xml(
      `<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="r1" Type="${schemas}/officeDocument/2006/relationships/officeDocument" Target="${mainPart}"/></Relationships>`,
    ),
    [mainPart]: xml(content),
    ...moreFiles,
  });
}

function docx(tables: readonly ReportTable[]) {
  const paragraph = (text: string) => `<w:p><w:r><w:t xml:space="preserve">${escaped(text)}</w:t></w:r></w:p>`;
  const body = tables.flatMap(({ title, rows }) => [title, ...rows.map((row) => row.join('   ')), '']).map(paragraph);
  return officeFile(
    'word/document.xml',
    'wordprocessingml.document',
    `<w:document xmlns:w="${schemas}/wordprocessingml/2006/main"><w:body>${body.join('')}</w:body></w:document>`,
  );
}

function xlsx(tables: readonly ReportTable[]) {
  const cell = (text: string) => `<c t="inlineStr"><is><t>${escaped(text)}</t></is></c>`;
  const rows = tables.flatMap(({ title, rows: reportRows }) => [[title], ...reportRows, []]);
  const sheet = rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('');
  return officeFile(
    'xl/workbook.xml',
    'spreadsheetml.sheet',
    `<workbook xmlns="${schemas}/spreadsheetml/2006/main" xmlns:r="${schemas}/officeDocument/2006/relationships"><sheets><sheet name="Reports" sheetId="1" r:id="r1"/></sheets></workbook>`,
    {
      'xl/_rels/workbook.xml.rels': xml(
        `<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="r1" Type="${schemas}/officeDocument/2006/relationships/worksheet" Target="worksheets/sheet1.xml"/></Relationships>`,
      ),
      'xl/worksheets/sheet1.xml': xml(
        `<worksheet xmlns="${schemas}/spreadsheetml/2006/main"><sheetData>${sheet}</sheetData></worksheet>`,
      ),
    },
    '<Override PartName="/xl/worksheets/sheet1.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/>',
  );
}

const pdf = (tables: readonly ReportTable[]) =>
  smallPdf(tables.map(({ title, rows }) => [title, ...rows.map((row) => row.join('   '))]));

const officeType = 'application/vnd.openxmlformats-officedocument';
export const reportFormats: Readonly<
  Record<string, { type: string; write(tables: readonly ReportTable[]): Uint8Array<ArrayBuffer> }>
> = {
  pdf: { type: 'application/pdf', write: pdf },
  docx: { type: `${officeType}.wordprocessingml.document`, write: docx },
  xlsx: { type: `${officeType}.spreadsheetml.sheet`, write: xlsx },
};
