import type { ReactNode } from 'react';
import { ENTITIES } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

const ClippedText = ({ children }: { children?: ReactNode }) => <span className="ClippedText">{children}</span>;

/** Marks text that is being clipped out of a note. */
export const clippingPlugin: EditorPlugin = {
  decorators: [
    {
      strategy: (block, callback, content) =>
        block.findEntityRanges((character) => {
          const entityKey = character.getEntity();
          return !!entityKey && content.getEntity(entityKey).getType() === ENTITIES.CLIP;
        }, callback),
      component: ClippedText,
    },
  ],
};
