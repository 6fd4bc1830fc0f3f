import type { Page } from '@playwright/test';

export type SampleFile = { name: string; type: string; data: string | Buffer };

/** As if dragged in from the desktop. */
export function dragFiles(page: Page, samples: SampleFile[], clientX: number, clientY: number, steps: string[]) {
  const files = samples.map(({ data, ...file }) => ({ ...file, bytes: [...Buffer.from(data)] }));
  return page.evaluate(
    ({ files, steps, ...point }) => {
      const dataTransfer = new DataTransfer();
      for (const { name, type, bytes } of files)
        dataTransfer.items.add(new File([new Uint8Array(bytes)], name, { type }));
      // The first step may lay open what is to take the files.
      for (const type of steps) {
        const target = document.elementFromPoint(point.clientX, point.clientY);
        target?.dispatchEvent(new DragEvent(type, { ...point, dataTransfer, bubbles: true, cancelable: true }));
      }
    },
    { files, steps, clientX, clientY },
  );
}

export const dropFiles = (page: Page, samples: SampleFile[], clientX: number, clientY: number) =>
  dragFiles(page, samples, clientX, clientY, ['dragenter', 'dragover', 'drop']);
