import type { DraftDecorator } from 'draft-js';

/** Makes a decorator's strategy. */
export const findEntitiesOfType =
  (type: string): DraftDecorator['strategy'] =>
  (block, callback, content) =>
    block.findEntityRanges((character) => {
      const entityKey = character.getEntity();
      return !!entityKey && content.getEntity(entityKey).getType() === type;
    }, callback);
