import { createHash } from 'node:crypto';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import type { ElementContent, ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { SYSTEM_USER_ID } from '#common/users/userConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { BUILT_IN_TEMPLATES, type BuiltInTemplate, type TemplateColumn } from './builtInTemplates.ts';

/** In grid units. Four columns fit beside the picker in a window of ordinary size. */
const COLUMN_WIDTH = 28;
const COLUMN_GAP = 2;
const MARGIN = 4;

/** A template's boards have the same ids in every installation, so the catalogue needs no table. */
export const getSeededBoardId = ({ id }: BuiltInTemplate, role: 'parent' | 'example' | 'empty'): ElementId =>
  createHash('sha256').update(`${id} ${role}`).digest('hex').slice(0, 14);

const onCanvas = (parentId: ElementId, index: number): ElementLocation => ({
  parentId,
  section: 'CANVAS',
  position: { x: MARGIN + index * (COLUMN_WIDTH + COLUMN_GAP), y: MARGIN, score: index * DEFAULT_INCREMENT },
});

const inList = (parentId: ElementId, index: number): ElementLocation => ({
  parentId,
  section: 'INBOX',
  position: { score: index * DEFAULT_INCREMENT },
});

const toPrompt = (text: string): JsonContent => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text, marks: [{ type: 'italic' }] }] }],
});

function seedTemplate({ elements, ids }: Stores, template: BuiltInTemplate) {
  const meta = { creator: SYSTEM_USER_ID, modifiedBy: SYSTEM_USER_ID, createdTime: Date.now() };

  function add(
    elementType: ElementType,
    location: ElementLocation | undefined,
    content: ElementContent,
    fields?: Partial<StoredElement>,
  ) {
    const element = { _id: ids.nextElementId(), elementType, location, content, meta, ...fields };
    elements.save(element);
    return element._id;
  }

  function addColumn(location: ElementLocation, { title, color, prompt, isToDo }: TemplateColumn, examples: string[]) {
    const columnId = add('COLUMN', location, { title, color, width: COLUMN_WIDTH });
    add('CARD', inList(columnId, 0), { textContent: toPrompt(prompt) });

    const listId = isToDo ? add('TASK_LIST', inList(columnId, 1), {}) : columnId;
    // A to-do list is never without a to-do.
    const texts = isToDo && examples.length === 0 ? [''] : examples;
    for (const [index, text] of texts.entries())
      add(isToDo ? 'TASK' : 'CARD', inList(listId, index + 1), {
        textContent: convertSimpleStringToTiptapContent(text),
      });
  }

  const { title, columns } = template;
  const parentId = getSeededBoardId(template, 'parent');
  const templateExampleLink = getSeededBoardId(template, 'example');
  const templateLink = getSeededBoardId(template, 'empty');
  const twin = { title, isTemplate: true, isPublicTemplateChild: true };
  const acl = { [SYSTEM_USER_ID]: PERMISSION_VALUES.OWNER };

  add('BOARD', undefined, { title, isPublicTemplate: true, templateLink, templateExampleLink }, { _id: parentId, acl });
  add('BOARD', onCanvas(parentId, 0), { ...twin, templateLink }, { _id: templateExampleLink, acl });
  add('BOARD', onCanvas(parentId, 1), { ...twin, templateExampleLink }, { _id: templateLink, acl });
  for (const [index, column] of columns.entries()) {
    addColumn(onCanvas(templateExampleLink, index), column, column.examples);
    addColumn(onCanvas(templateLink, index), column, []);
  }
}

/** Stores the built-in templates that this installation lacks. */
export function seedTemplates(stores: Stores) {
  const missing = BUILT_IN_TEMPLATES.filter(
    (template) => !stores.elements.getRow(getSeededBoardId(template, 'parent')),
  );
  stores.db.transaction(() => {
    for (const template of missing) seedTemplate(stores, template);
  });
}
