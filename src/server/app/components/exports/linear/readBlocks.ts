import { partition } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { getIsLightElementColor } from '#common/colors/colorComparisonUtil.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { getDrawingColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type Drawing, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { getSvgString } from '#common/drawings/getSvgString.ts';
import type { FieldWithWords } from '#common/elements/elementContentQueries.ts';
import { elementExportStringFallback } from '#common/elements/elementExportStringFallback.ts';
import { ElementType, type StoredElementType } from '#common/elements/elementTypes.ts';
import { sortBy2dPosition, sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { isAlias, isBoard, isColumn, isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import { isAppError } from '#common/error/AppError.ts';
import { getDownloadName } from '#common/files/downloadName.ts';
import { relocateStoredFileUrl } from '#common/files/storedFileUrls.ts';
import { getImageDrawingFrame } from '#common/images/imageDrawingFrame.ts';
import { getIsTaskComplete, getTaskNotes } from '#common/tasks/taskContent.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import type { GuestCall } from '#server/app/http/route.ts';
import { isDeleted, type StoredElement } from '../../elementStore/elementRows.ts';
import { createReader } from '../../permissions/rights.ts';
import { requireWithinLimit } from '../exportRefusals.ts';
import {
  asListItem,
  type Block,
  INK,
  isHeading,
  MAX_HEADING_LEVEL,
  type Run,
  readRichText,
  type TextBlock,
  toSafeLink,
} from './blocks.ts';
import { readTableBlock } from './readTableBlock.ts';

export type BlockOptions = { includeChildBoards: boolean; locale: string; timezone?: string };

type Source = Pick<GuestCall, 'elements' | 'comments' | 'users' | 'holder' | 'filesOrigin'>;

const HEADED_TYPES = new Set<string>([ElementType.COLUMN_TYPE, ElementType.DOCUMENT_TYPE]);

const paragraph = (text: unknown, style?: Partial<Run>): TextBlock[] =>
  typeof text === 'string' && text.trim() ? [{ type: 'text', runs: [{ text, ...style }] }] : [];

const heading = (text: unknown, level: number) =>
  paragraph(text).map((block) => ({ ...block, headingLevel: Math.min(level, MAX_HEADING_LEVEL) }));

const drawAnew = (drawing: Drawing, ink: string) =>
  createDrawing(readPaths(drawing.paths), drawing, (color) => getDrawingColor(color) ?? ink);

/** The part of a picture's drawing that lies on what a crop has left of the picture. */
function readPictureDrawing(element: StoredElement) {
  const drawing = getDrawing(element);
  const { x, y, width, height } = getImageDrawingFrame(element)?.crop ?? {};
  const viewBox = [x, y, width, height];
  const drawn = drawing && viewBox.every(Number.isFinite) && drawAnew(drawing, INK.onLight);
  return drawn ? getSvgString(drawn.svg, viewBox.join(' ')) : undefined;
}

function readPicture(element: StoredElement): Block[] {
  const { regular, large, huge, original, width } = element.content?.image ?? {};
  const url = toSafeLink(huge ?? large ?? regular ?? original);
  if (!url) return [];
  const originalUrl = toSafeLink(original) ?? url;
  const name = getDownloadName(element, originalUrl);
  const ownWidth = Number(width) || undefined;
  return [{ type: 'picture', url, originalUrl, name, ownWidth, drawing: readPictureDrawing(element) }];
}

/** A sketch is drawn anew from its strokes, since stored markup is only as its author sent it. */
function readSketch({ content }: StoredElement): Block[] {
  const drawing = getDrawing({ content });
  if (!drawing) return [];
  const paper = getColorDefaultHexValue(content?.background?.color) ?? '#ffffff';
  const ink = getIsLightElementColor(paper) ? INK.onLight : INK.onDark;
  const drawn = drawAnew(drawing, ink);
  return drawn ? [{ type: 'sketch', svg: drawn.svg, paper }] : [];
}

type Form = (element: StoredElement, level: number) => Block[];

/** The words that stand below an element, whatever its form. */
const WORDS_BELOW: Record<Exclude<FieldWithWords, 'title' | 'textContent'>, Form> = {
  caption: ({ content }, level) =>
    content?.showCaption ? readRichText(content.caption, level).map((block) => ({ ...block, isCaption: true })) : [],
  // Lines are left out, and so are their labels.
  lineLabel: () => [],
  // It greets visitors of the board itself.
  welcomeMessage: () => [],
};

/** An element with all that lies in it, in reading order: a canvas from top to bottom, then what is unsorted. */
export function readBlocks(
  { elements, comments, users, holder, filesOrigin }: Source,
  root: StoredElement,
  options: BlockOptions,
) {
  const reader = createReader(elements, holder);
  let count = 0;

  function getChildren({ _id }: StoredElement, section: BoardSection) {
    const children = elements.getChildren(_id).filter(({ location }) => location?.section === section);
    return children.sort(section === BoardSection.CANVAS ? sortBy2dPosition : sortByScoreProperty);
  }

  function hasHeading(element: StoredElement): boolean {
    if (isBoard(element)) return options.includeChildBoards;
    const isHeaded = HEADED_TYPES.has(element.elementType) && heading(element.content?.title, 1).length > 0;
    return isHeaded || (isColumn(element) && getChildren(element, BoardSection.INBOX).some(hasHeading));
  }

  /**
   * All that follows a heading on a canvas seems to belong to it, so what has one of its own comes last. The name of a
   * board goes before a note whose text has headings, unless one of them ends it, and so leads to what comes next.
   */
  function readCanvas(children: StoredElement[], level: number) {
    const [headed, others] = partition(children, hasHeading);
    const texts: Block[][] = [];
    for (const child of others) {
      const from = texts.findLastIndex((blocks) => isHeading(blocks.at(-1))) + 1;
      const isName = isBoard(child) || isAlias(child);
      const noteAt = isName ? texts.findIndex((blocks, index) => index >= from && blocks.some(isHeading)) : -1;
      texts.splice(noteAt < 0 ? texts.length : noteAt, 0, read(child, level));
    }
    return [...texts.flat(), ...headed.flatMap((child) => read(child, level))];
  }

  /**
   * The order of a list is that of its people: a picture after a document belongs to it. After the contents of a board
   * or a column it would seem to lie in there, so it goes before those.
   */
  function readList(parent: StoredElement, section: BoardSection, level: number) {
    const showsContents = (element: StoredElement) => !isDocument(element) && hasHeading(element);
    const ordered: StoredElement[] = [];
    for (const child of getChildren(parent, section)) {
      const place = hasHeading(child) ? ordered.length : ordered.findLastIndex((each) => !showsContents(each)) + 1;
      ordered.splice(place, 0, child);
    }
    return ordered.flatMap((child) => read(child, level));
  }

  function readBoard(board: StoredElement, level: number): Block[] {
    const title = board.content?.title || 'Untitled board';
    if (!reader.canRead(board._id)) return [];
    if (board !== root && !options.includeChildBoards) return paragraph(title, { bold: true });

    const [boards, others] = partition(
      getChildren(board, BoardSection.CANVAS),
      (child) => options.includeChildBoards && isBoard(child),
    );
    const unsorted = readList(board, BoardSection.INBOX, level + 2);
    return [
      ...heading(title, level + 1),
      ...readCanvas(others, level + 1),
      ...(unsorted.length > 0 ? heading('Unsorted', level + 2) : []),
      ...unsorted,
      ...readCanvas(boards, level + 1),
    ];
  }

  function readTask(task: StoredElement, level: number) {
    const [first, ...others] = readRichText(task.content?.textContent, level);
    const subtasks = readList(task, BoardSection.INBOX, level).filter((block) => block.type === 'text');
    if (!first) return subtasks;

    const notes = getTaskNotes(task, options.locale, options.timezone);
    const runs = notes ? [...first.runs, { text: notes }] : first.runs;
    return asListItem([{ ...first, runs }, ...others, ...subtasks], getIsTaskComplete(task) ? 'done' : 'open');
  }

  const readThread = ({ _id }: StoredElement, level: number): Block[] =>
    comments.getOfThread(_id).flatMap(({ comment, isDeleted: isGone }) => {
      const [first, ...others] = isGone ? [] : readRichText(comment.text, level);
      if (!first) return [];
      const author = { text: `${users.get(comment.userId)?.name?.displayName ?? 'Somebody'}: `, bold: true };
      return [{ ...first, runs: [author, ...first.runs] }, ...others].map((block) => ({ ...block, isQuote: true }));
    });

  const readTitle = ({ content }: StoredElement) =>
    content?.showTitle ? paragraph(content.title, { bold: true }).map((block) => ({ ...block, isTitle: true })) : [];

  /** A clone shows its original to all who see the clone, but never what lies inside the original. */
  function readClone({ content }: StoredElement, level: number) {
    const original = content?.linkTo ? reader.lookup(content.linkTo) : undefined;
    return original && !isDeleted(original) ? readRichText(original.content?.textContent, level) : [];
  }

  function readAlias({ content }: StoredElement) {
    const board = reader.lookup(content?.linkTo ?? '');
    return board && !isDeleted(board) && reader.canRead(board._id)
      ? paragraph(board.content?.title, { bold: true })
      : [];
  }

  function readFile({ content: { title, file } = {} }: StoredElement) {
    const href = relocateStoredFileUrl(file?.url, filesOrigin) ?? toSafeLink(file?.url);
    return paragraph(title || file?.filename, { href });
  }

  /** The form of each type of element, without the words below it and attached comments. */
  const FORMS: Record<StoredElementType, Form> = {
    [ElementType.BOARD_TYPE]: readBoard,
    [ElementType.ALIAS_TYPE]: readAlias,
    [ElementType.CLONE_TYPE]: readClone,
    [ElementType.CARD_TYPE]: ({ content }, level) => readRichText(content?.textContent, level),
    [ElementType.COLUMN_TYPE]: (column, level) => [
      ...heading(column.content?.title, level + 1),
      ...readList(column, BoardSection.INBOX, level + 1),
    ],
    [ElementType.DOCUMENT_TYPE]: ({ content }, level) => [
      ...heading(content?.title, level + 1),
      ...readRichText(content?.textContent, level + 1),
    ],
    [ElementType.TASK_LIST_TYPE]: (list, level) => [...readTitle(list), ...readList(list, BoardSection.INBOX, level)],
    [ElementType.TASK_TYPE]: readTask,
    [ElementType.TABLE_TYPE]: (table) => [
      ...readTitle(table).map((block) => ({ ...block, align: 'center' as const })),
      readTableBlock(table, options.locale, options.timezone),
    ],
    [ElementType.IMAGE_TYPE]: readPicture,
    [ElementType.FILE_TYPE]: readFile,
    [ElementType.LINK_TYPE]: ({ content: { url, link } = {} }) =>
      paragraph(prop('title', link) || url, { href: toSafeLink(url ?? prop('url', link)) }),
    [ElementType.COLOR_SWATCH_TYPE]: ({ content: { color } = {} }) =>
      paragraph(prop('value', color) ?? color, { code: true }),
    [ElementType.COMMENT_THREAD_TYPE]: readThread,
    [ElementType.SKETCH_TYPE]: readSketch,
    [ElementType.ANNOTATION_TYPE]: readSketch,
    [ElementType.LINE_TYPE]: () => [],
  };

  function read(element: StoredElement, level: number): Block[] {
    requireWithinLimit(count++);
    try {
      return [
        ...FORMS[element.elementType as StoredElementType](element, level),
        ...Object.values(WORDS_BELOW).flatMap((readWords) => readWords(element, level)),
        ...readList(element, BoardSection.ATTACHED, level),
      ];
    } catch (error) {
      if (isAppError(error)) throw error;
      // Content is stored as its author sent it, and one malformed card must not cost the rest.
      return paragraph(elementExportStringFallback({ element }));
    }
  }

  return read(root, 0);
}
