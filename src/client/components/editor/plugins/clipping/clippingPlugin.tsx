/*
 * Wraps each stretch of text under a clip entity in a styled span by means of a Draft.js
 * decorator; only the drawing changes, not the content.
 */
import type { ReactNode } from 'react';
import { ENTITIES } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { findEntitiesOfType } from '../utils/findEntitiesOfType.ts';

/**
 * The children are the text as drawn by Draft.js and must be rendered, or the stretch would vanish
 * from view.
 */
const ClippedText = ({ children }: { children?: ReactNode }) => <span className="ClippedText">{children}</span>;

const clippingDecoratorStrategy = findEntitiesOfType(ENTITIES.CLIP);

/** Marks text that is being clipped out of a note. */
export const clippingPlugin: EditorPlugin = {
  decorators: [{ strategy: clippingDecoratorStrategy, component: ClippedText }],
};
