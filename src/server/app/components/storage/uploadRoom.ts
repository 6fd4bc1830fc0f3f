import { setImmediate as letOthersRun } from 'node:timers/promises';
import { chunk } from 'es-toolkit';
import { DEFAULT_FILE_MAX_SIZE } from '#common/files/fileConstants.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { createComplaint } from '#server/complaint.ts';
import type { Database } from '#server/database/database.ts';
import { logFailure } from '../../backgroundWork.ts';
import { noRoomForFiles } from '../../http/refusals.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import type { FileStorage } from './fileStorage.ts';
import { withFileUse } from './fileUse.ts';
import type { listMakingWay, MakingWayOrder } from './makingWay.ts';

const PORTION_SIZE = 100;

type Context = { db: Database; elements: ElementStore; storage: FileStorage };

/** Uploads leave some of the disk to the edits. When it runs short, files that nothing stored names make way. */
export function createUploadRoom(context: Context) {
  const { db, storage } = context;
  const complaint = createComplaint('Uploads wait', 'Uploads go on.');
  let making: Promise<void> | undefined;
  let nextMaking = 0;

  /** Makes room for the largest file, since all that is stored is read for it. */
  async function makeRoom() {
    const order: MakingWayOrder = {
      missing: DEFAULT_FILE_MAX_SIZE - storage.getSpareRoom(),
      incoming: storage.getIncoming(),
    };
    let { missing } = order;
    await withFileUse(context, order, async (files: ReturnType<typeof listMakingWay>, savedIds) => {
      for (const portion of chunk(files, PORTION_SIZE)) {
        db.transaction(() => {
          for (const { id, size } of portion) {
            if (savedIds.has(id)) continue;
            storage.remove(id);
            missing -= size;
          }
        });
        await letOthersRun();
      }
    });
    if (missing > 0) nextMaking = Date.now() + MINUTE;
  }

  return {
    /** Refuses a file for which there is no room, so that it waits in its window. */
    async require(size: number) {
      if (storage.getSpareRoom() < size && Date.now() >= nextMaking) {
        making ??= makeRoom()
          .catch((error) => logFailure('No files made way for others', error))
          .finally(() => {
            making = undefined;
          });
        await making;
      }
      const spareRoom = storage.getSpareRoom();
      if (spareRoom >= DEFAULT_FILE_MAX_SIZE) complaint.end();
      if (spareRoom >= size) return;
      complaint.make('the disk is nearly full, and the rest of it is kept for edits');
      throw noRoomForFiles();
    },
  };
}
