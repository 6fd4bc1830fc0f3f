import { setTimeout as delay } from 'node:timers/promises';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { createDatabaseThread } from '#server/app/databaseThread.ts';
import { cannotExport } from '../exportRefusals.ts';
import type { Block } from './blocks.ts';
import type { BlockOptions } from './readBlocks.ts';

export type BlockOrder = {
  elementId: ElementId;
  holder: PermissionHolder;
  filesOrigin: string;
  options: BlockOptions;
};

const MAX_TIME = 30 * SECOND;

/**
 * Reads what is to be exported in a thread of its own: the tables among it are calculated, and neither those at work nor
 * other exports are to wait for that.
 */
export function createBlockReader(databasePath: string) {
  const file = new URL('./readBlocks.worker.ts', import.meta.url);
  const start = () => createDatabaseThread<BlockOrder, Block[]>(file, databasePath);
  let idle: ReturnType<typeof start> | undefined;

  return {
    async read(order: BlockOrder) {
      // To start a thread takes longer than to read most boards.
      const thread = idle ?? start();
      idle = undefined;
      const timeUp = delay(MAX_TIME, undefined, { ref: false }).then(() => {
        throw cannotExport('The tables take too long to calculate.');
      });
      try {
        const blocks = await Promise.race([thread.ask(order), timeUp]);
        idle ??= thread;
        return blocks;
      } finally {
        if (idle !== thread) await thread.close();
      }
    },

    close: () => idle?.close(),
  };
}
