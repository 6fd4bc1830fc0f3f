import { ExportMimeType, ExportQuality } from '#common/export/exportConstants.ts';
import type { FileStorage } from '../../storage/fileStorage.ts';
import type { Block } from './blocks.ts';
import { writeMarkdown, writePlainText } from './writeText.ts';

export async function writeDocument(storage: FileStorage, blocks: Block[], fileType: string, quality?: string) {
  if (fileType === ExportMimeType.MARKDOWN) return Buffer.from(writeMarkdown(blocks));
  if (fileType === ExportMimeType.PLAIN_TEXT) return Buffer.from(writePlainText(blocks));

  // Loaded late: most runs of the service never write a document.
  const { loadPictures } = await import('./pictures.ts');
  const pictures = await loadPictures(storage, blocks, quality === ExportQuality.high);
  return fileType === ExportMimeType.PDF
    ? (await import('./writePdf.ts')).writePdf(blocks, pictures)
    : (await import('./writeDocx.ts')).writeDocx(blocks, pictures);
}
