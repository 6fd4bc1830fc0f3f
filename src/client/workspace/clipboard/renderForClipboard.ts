import { compact, escape as escapeHtml } from 'es-toolkit';
import { getColorDisplayValue } from '#common/colors/elementColorFormatUtil.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isTiptapTextBlockNodeType, type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { doesEditorJsonHaveText, getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import {
  getCaption,
  getColor,
  getContentField,
  getElementType,
  getFile,
  getImage,
  getShowCaption,
  getShowTitle,
  getTextContent,
  getTitle,
  getUrl,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { getLineLabel, getLineLabelEnabled } from '#common/lines/linePropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { calculatedTables } from '#common/table/calculatedTables.ts';
import { getRawTextFromCellContentString } from '#common/table/tableCellContentStringUtils.ts';
import { isCellTypeCheckbox, readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { writeHtmlTable, writeTabSeparated } from '#common/table/writeTableTexts.ts';
import { getIsTaskComplete, getTaskNotes } from '#common/tasks/taskContent.ts';
import { renderTextHtml } from '../../components/documentEditor/static/renderTextHtml.ts';
import { getRenderedAliasElement } from '../../element/alias/renderedAlias.ts';
import { getOriginalElement } from '../../element/clone/cloneSelector.ts';
import { getRenderedCloneElement } from '../../element/clone/renderedClone.ts';
import { getThreadComments } from '../../element/comment/store/commentsSelector.ts';
import { hasCurrentPreview } from '../../element/link/linkPreview.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserLocale } from '../../user/userLocaleSelector.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { toStorageUrl } from '../../utils/storageUrls.ts';

/** The same content as markup and as text. */
type Rendering = { html: string; text: string };

const TICKED = '☑';
const UNTICKED = '☐';

const createText = (text: string, isBold = false): JsonNode => ({
  type: JsonNodeType.text,
  text,
  ...(isBold && { marks: [{ type: 'bold' }] }),
});

/** Other programs draw no boxes, so a checklist is written as a list of which each item begins with its box. */
function writeBoxes(node: JsonNode): JsonNode {
  const content = node.content?.map(writeBoxes) ?? [];
  if (node.type === JsonNodeType.taskList) return { type: JsonNodeType.bulletList, content };
  if (node.type !== JsonNodeType.taskItem) return node.content ? { ...node, content } : node;

  const box = createText(`${node.attrs?.checked ? TICKED : UNTICKED} `);
  const [first, ...others] = content;
  const lines = isTiptapTextBlockNodeType(first?.type)
    ? [{ ...first, content: [box, ...(first.content ?? [])] }, ...others]
    : [{ type: JsonNodeType.paragraph, content: [box] }, ...content];
  return { type: JsonNodeType.listItem, content: lines };
}

function renderNodes(nodes: JsonNode[]): Rendering {
  const document = { type: JsonNodeType.doc, content: nodes.map(writeBoxes) };
  return { html: renderTextHtml(document), text: getEditorJsonText(document) };
}

const renderText = (stored: unknown) =>
  doesEditorJsonHaveText(stored) ? renderNodes(toTiptapContent(stored).content) : undefined;

const renderTitle = (title: unknown) =>
  typeof title === 'string' && title.trim()
    ? renderNodes([{ type: JsonNodeType.paragraph, content: [createText(title, true)] }])
    : undefined;

function renderLink(link: ImQVElement): Rendering | undefined {
  const url = toLinkUrl(getUrl(link));
  if (!url) return undefined;
  const title = hasCurrentPreview(link) && getContentField<{ title?: unknown }>(link, 'link')?.title;
  const name = typeof title === 'string' ? title.trim() : '';
  return {
    html: `<p><a href="${escapeHtml(url)}">${escapeHtml(name || url)}</a></p>`,
    text: compact([name, url]).join('\n'),
  };
}

function renderPicture(image: ImQVElement): Rendering | undefined {
  const address = getImage(image)?.original;
  const url = toStorageUrl(address) ?? toLinkUrl(address);
  return url ? { html: `<img src="${escapeHtml(url)}">`, text: '' } : undefined;
}

/** A table is written with the results of its formulas, as far as it has been drawn. */
function renderTable(table: ImQVElement): Rendering {
  const { data } = readTable(table);
  const shown = calculatedTables.get(data)?.cells;
  const rows = data.map((cells, row) =>
    cells.map((cell, col) => {
      const { text, result } = shown?.[row][col] ?? { text: getRawTextFromCellContentString(cell.value) };
      return isCellTypeCheckbox(cell) && typeof result === 'boolean' ? (result ? TICKED : UNTICKED) : text;
    }),
  );
  return { html: writeHtmlTable(rows), text: writeTabSeparated(rows) };
}

/** The clone or the alias as it is drawn, since it holds only what differs from its original. */
function getShownElement(state: RootState, id: string) {
  const element = getElements(state).get(id);
  if (!element || !(isClone(element) || isAlias(element))) return element;
  const original = getOriginalElement(state, element);
  return isClone(element) ? getRenderedCloneElement(element, original) : getRenderedAliasElement(element, original);
}

const getChildIds = (state: RootState, elementId: string) => getElementChildIdsSorted()(state, { elementId });

function toTaskItem(state: RootState, id: string): JsonNode {
  const task = getShownElement(state, id);
  const notes = getTaskNotes(task, getCurrentUserLocale(state));
  const [first, ...others] = toTiptapContent(getTextContent(task)).content;
  const words = [...(first.content ?? []), ...(notes ? [createText(notes)] : [])];
  const subtaskIds = getChildIds(state, id);
  return {
    type: JsonNodeType.taskItem,
    attrs: { checked: getIsTaskComplete(task) },
    content: [
      { ...first, content: words },
      ...others,
      ...(subtaskIds.length > 0 ? [toTaskList(state, subtaskIds)] : []),
    ],
  };
}

const toTaskList = (state: RootState, ids: string[]): JsonNode => ({
  type: JsonNodeType.taskList,
  content: ids.map((id) => toTaskItem(state, id)),
});

const renderComments = (state: RootState, threadId: string) =>
  getThreadComments(state, { threadId })
    .toSorted((a, b) => a.createdAt - b.createdAt)
    .flatMap(({ userId, text }) => [
      renderTitle(getDisplayName(getUserFromUserIdSelector(state, { userId }))),
      renderText(text),
    ]);

type Parts = (Rendering | undefined)[];

const renderShownTitle = (element: ImQVElement) => (getShowTitle(element) ? renderTitle(getTitle(element)) : undefined);

const renderNothing = () => [];

/** What one sees of an element above its caption. A clone is rendered as its original, and a to-do with its list. */
const FORMS: Record<ElementType, (element: ImQVElement, state: RootState, id: string) => Parts> = {
  [ElementType.CARD_TYPE]: (card) => [renderText(getTextContent(card))],
  [ElementType.DOCUMENT_TYPE]: (document) => [renderTitle(getTitle(document)), renderText(getTextContent(document))],
  [ElementType.BOARD_TYPE]: (board) => [renderTitle(getTitle(board))],
  [ElementType.ALIAS_TYPE]: (alias) => [renderTitle(getTitle(alias))],
  [ElementType.COLUMN_TYPE]: (column, state, id) => [
    renderTitle(getTitle(column)),
    ...getChildIds(state, id).map((childId) => renderElement(state, childId)),
  ],
  [ElementType.TASK_LIST_TYPE]: (list, state, id) => [
    renderShownTitle(list),
    renderNodes([toTaskList(state, getChildIds(state, id))]),
  ],
  [ElementType.TABLE_TYPE]: (table) => [renderShownTitle(table), renderTable(table)],
  [ElementType.LINK_TYPE]: (link) => [renderLink(link)],
  [ElementType.IMAGE_TYPE]: (image) => [renderPicture(image)],
  [ElementType.FILE_TYPE]: (file) => [renderTitle(getTitle(file) || getFile(file)?.filename)],
  [ElementType.COLOR_SWATCH_TYPE]: (swatch) => [renderTitle(getColorDisplayValue(getColor(swatch))?.toUpperCase())],
  [ElementType.LINE_TYPE]: (line) => [getLineLabelEnabled(line) ? renderText(getLineLabel(line)) : undefined],
  [ElementType.COMMENT_THREAD_TYPE]: (_thread, state, id) => renderComments(state, id),
  [ElementType.SKETCH_TYPE]: renderNothing,
  [ElementType.ANNOTATION_TYPE]: renderNothing,
  [ElementType.CLONE_TYPE]: renderNothing,
  [ElementType.TASK_TYPE]: renderNothing,
  [ElementType.SKELETON_ELEMENT_TYPE]: renderNothing,
  [ElementType.UNKNOWN_ELEMENT_TYPE]: renderNothing,
};

function renderElement(state: RootState, id: string): Rendering {
  const element = getShownElement(state, id);
  const renderForm = FORMS[getElementType(element) ?? ElementType.UNKNOWN_ELEMENT_TYPE];
  const caption = getShowCaption(element) ? renderText(getCaption(element)) : undefined;
  const parts = compact([...((element && renderForm?.(element, state, id)) ?? []), caption]);
  return {
    html: parts.map(({ html }) => html).join(''),
    text: compact(parts.map(({ text }) => text)).join('\n'),
  };
}

/**
 * For other programs: the words, ticks and pictures that one sees of the elements. By the id in the head of the markup, from
 * where nothing gets into other texts, the menu of another tab finds the save.
 */
export function renderForClipboard(state: RootState, ids: string[], saveId: string): Rendering {
  const renderings = ids.map((id) => renderElement(state, id));
  const linkUrl = ids.length === 1 ? toLinkUrl(getUrl(getElements(state).get(ids[0]))) : undefined;
  const fragments = compact(renderings.map(({ html }) => html));
  return {
    html: `<meta charSet='utf-8' id="${saveId}">${fragments.map((each) => `${each}<div></div>`).join('')}`,
    // A link alone may be meant for an address bar.
    text: linkUrl ?? compact(renderings.map(({ text }) => text)).join('\n\n'),
  };
}
