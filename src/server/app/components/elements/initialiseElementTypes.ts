import { registerAlias } from '#common/alias/index.ts';
import { registerBoard } from '#common/boards/index.ts';
import { registerCard } from '#common/cards/index.ts';
import { registerClone } from '#common/clone/index.ts';
import { registerColorSwatch } from '#common/colorSwatches/index.ts';
import { registerColumn } from '#common/columns/index.ts';
import { registerCommentThread } from '#common/comments/index.ts';
import { registerDocument } from '#common/documents/index.ts';
import { registerAnnotation } from '#common/drawings/annotations/index.ts';
import { registerSketch } from '#common/drawings/sketches/index.ts';
import { registeredElementTypes } from '#common/elements/elementRegistry.ts';
import { registerFile } from '#common/files/index.ts';
import { registerImage } from '#common/images/index.ts';
import { registerLine } from '#common/lines/index.ts';
import { registerLink } from '#common/links/index.ts';
import { registerTable } from '#common/table/index.ts';
import { registerTaskList } from '#common/taskLists/index.ts';
import { registerTask } from '#common/tasks/index.ts';

/** Registers every element type without views. Call it before a store handles its first action. */
export function initialiseElementTypes() {
  registerBoard();
  registerCard();
  registerDocument();
  registerImage();
  registerColumn();
  registerLink();
  registerAlias();
  registerClone();
  registerLine();
  registerFile();
  registerCommentThread();
  registerTaskList();
  registerTask();
  registerAnnotation();
  registerSketch();
  registerColorSwatch();
  registerTable();
  return registeredElementTypes;
}
