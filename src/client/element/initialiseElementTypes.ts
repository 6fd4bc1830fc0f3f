import { initialiseElementTypes as registerTypesWithoutViews } from '#server/app/components/elements/initialiseElementTypes.ts';
import { registerAliasViews } from './alias/index.ts';
import { registerBoardViews } from './board/index.ts';
import { registerCardViews } from './card/index.ts';
import { registerCloneViews } from './clone/index.ts';
import { registerColorSwatchViews } from './colorSwatch/index.ts';
import { registerColumnViews } from './column/index.ts';
import { registerCommentThreadViews } from './comment/index.ts';
import { registerDocumentViews } from './document/index.ts';
import { registerAnnotationViews } from './drawing/annotation/index.ts';
import { registerSketchViews } from './drawing/sketch/index.ts';
import { registerFileViews } from './file/index.ts';
import { registerImageViews } from './image/index.ts';
import { registerLineViews } from './line/index.ts';
import { registerLinkViews } from './link/index.ts';
import { registerTableViews } from './table/index.ts';
import { registerTaskViews } from './task/index.ts';
import { registerTaskListViews } from './taskList/index.ts';

/** Call once, before anything is drawn. A type with views has a folder beside `card` and a line here. */
export function initialiseElementTypes() {
  // The reducers must know every type, whether or not this window can draw it.
  registerTypesWithoutViews();
  registerCardViews();
  registerBoardViews();
  registerAliasViews();
  registerCloneViews();
  registerColumnViews();
  registerCommentThreadViews();
  registerTaskListViews();
  registerTaskViews();
  registerColorSwatchViews();
  registerDocumentViews();
  registerFileViews();
  registerImageViews();
  registerLinkViews();
  registerLineViews();
  registerTableViews();
  registerSketchViews();
  registerAnnotationViews();
}
