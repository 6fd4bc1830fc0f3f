import { ExportMimeType, ExportQuality } from '#common/export/exportConstants.ts';
import type { GuestCall } from '#server/app/http/route.ts';
import { workFor } from '#server/app/workingTime.ts';
import type { Block } from './blocks.ts';
import type { loadPictures } from './pictures.ts';
import { writeMarkdown, writePlainText } from './writeText.ts';

type Tools = Pick<GuestCall, 'storage' | 'browser' | 'caller'>;
type Pictures = Awaited<ReturnType<typeof loadPictures>>;

async function makePdf(browser: Tools['browser'], blocks: Block[], pictures: Pictures, locale: string) {
  const { hasForeignLetters, writePdf } = await import('./writePdf.ts');
  const isForeign = hasForeignLetters(blocks);
  if (!browser.program && !isForeign) return writePdf(blocks, pictures);

  const printed = (await import('./printPdf.ts')).printPdf(browser, blocks, pictures, locale);
  // When printing fails, a plain document is better than none.
  if (isForeign) return printed;
  return printed.catch((error) => {
    console.warn('The browser could not print a PDF, so a plainer one was made:', error);
    return writePdf(blocks, pictures);
  });
}

type DocumentType = Exclude<ExportMimeType, typeof ExportMimeType.PNG>;

export async function writeDocument(
  tools: Tools,
  blocks: Block[],
  { fileType, quality, locale }: { fileType: DocumentType; quality?: ExportQuality; locale: string },
): Promise<Uint8Array> {
  if (fileType === ExportMimeType.MARKDOWN) return workFor(tools.caller, () => Buffer.from(writeMarkdown(blocks)));
  if (fileType === ExportMimeType.PLAIN_TEXT) return workFor(tools.caller, () => Buffer.from(writePlainText(blocks)));

  // The code of the other formats is loaded late: most runs of the service never write a document.
  const { loadPictures } = await import('./pictures.ts');
  const pictures = await loadPictures(tools, blocks, quality === ExportQuality.high);
  switch (fileType) {
    case ExportMimeType.DOCX:
      return (await import('./writeDocx.ts')).writeDocx(blocks, pictures);
    case ExportMimeType.PDF:
      return makePdf(tools.browser, blocks, pictures, locale);
  }
}
