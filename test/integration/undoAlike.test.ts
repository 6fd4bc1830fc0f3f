import { omitBy } from 'es-toolkit';
import { expect } from 'vitest';
import { atomicMoveAndUpdate, moveElements } from '#client/element/actions/elementMoveActions.ts';
import { setElementType, updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { updateTableElement } from '#client/element/table/tableActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { shouldSyncAction } from '#client/utils/socket/prepareActionForServer.ts';
import { undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementContent, QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { it } from '#server/testing/sharedBoard.ts';

type Step = Action | AppThunk<unknown>;
type MakeStep = (id: string) => Step;

const change =
  (changes: ElementContent): MakeStep =>
  (id) =>
    updateElement({ id, changes });
const move =
  (x: number): MakeStep =>
  (id) =>
    moveElements({ moves: [{ id, location: onCanvas('board', x, 0) }] });
const retype =
  (elementType: ElementType): MakeStep =>
  (id) =>
    setElementType({ id, elementType });
const moveAndWiden =
  (x: number, width: number): MakeStep =>
  (id) =>
    atomicMoveAndUpdate({ id, location: onCanvas('board', x, 0), changes: { width } });

const table = (...data: string[][]) => ({
  data: data.map((cells) => cells.map((value) => ({ value }))),
  colWidthsGU: [10, 10],
});
const fill =
  (...data: string[][]): MakeStep =>
  (id) =>
    updateTableElement({ id, tableContent: table(...data) });

/** A window that does these steps to the element, and what it sends of each. */
function startWindow(element: Partial<QVElement>) {
  const store = createBoardStore({ ...element, location: onCanvas('board') });
  return {
    ...store,
    play(step: Step): Action[] {
      const start = store.dispatched.length;
      store.dispatch(step);
      return JSON.parse(JSON.stringify(store.dispatched.slice(start).filter(shouldSyncAction)));
    },
  };
}

/** What people see of it. */
const picture = ({ elementType, location, content }: Partial<QVElement> = {}) => ({
  elementType,
  x: location?.position?.x,
  ...omitBy(content ?? {}, (value) => !value),
  caption: getEditorJsonText(content?.caption),
  textContent: getEditorJsonText(content?.textContent),
  tableContent: getTableContent({ content })?.data.map((cells) => cells.map(({ value }) => value)),
});

const [red, black] = ['#ff0000', '#000000'].map((color) => getColorSwatchContent(color, 'RGB'));
const due = (dueDate: string) => ({ showDueDate: true, dueDate, dueReminder: '9am' });

it.for<[string, ElementType, ElementContent, MakeStep, MakeStep]>([
  ['a colour', 'CARD', { color: 'red' }, change({ color: 'blue' }), change({ color: 'green' })],
  ['a title beside a colour', 'BOARD', { title: 'A' }, change({ title: 'B', color: 'red' }), change({ title: 'C' })],
  ['a text', 'CARD', {}, change({ textContent: toText('Oak') }), change({ textContent: toText('Oak and elm') })],
  ['a due date', 'TASK', {}, change(due('2031-01-01')), change(due('2032-01-01'))],
  ['the name of a new colour', 'COLOR_SWATCH', red, change(black), change({ caption: toText('Ink of the pond') })],
  ['the colour below its name', 'COLOR_SWATCH', red, change(black), change(getColorSwatchContent('#0000ff', 'RGB'))],
  ['a cell', 'TABLE', { tableContent: table(['a', 'b']) }, fill(['x', 'b']), fill(['z', 'b'])],
  ['the cell beside it', 'TABLE', { tableContent: table(['a', 'b']) }, fill(['x', 'b']), fill(['x', 'z'])],
  ['a place', 'CARD', {}, move(5), move(9)],
  ['a width', 'CARD', { width: 3 }, moveAndWiden(5, 12), change({ width: 40 })],
  ['a type', 'CARD', {}, retype('DOCUMENT'), retype('TASK')],
])('an undo spares %s, whether its window has heard of that or not', async (row, { scene }) => {
  const [, elementType, content, own, others] = row;
  const { ann, bob, boardId, seed, stored } = scene;
  const id = seed.add(elementType, boardId, { content, location: onCanvas(boardId) });
  const [hearing, deaf, theirs] = [0, 1, 2].map(() => startWindow({ id, elementType, content }));
  async function send(person: typeof ann, actions: Action[]) {
    const stored = JSON.parse(JSON.stringify(actions).replaceAll('"board"', `"${boardId}"`));
    for (const action of stored) expect(await person.send(action)).toMatchObject({ status: 200 });
  }

  hearing.play(own(id));
  theirs.play(own(id));
  const crossing = theirs.play(others(id));
  for (const action of crossing) hearing.dispatch({ ...action, remote: true });
  hearing.dispatch(undoAction());

  await send(ann, deaf.play(own(id)));
  await send(bob, crossing);
  await send(ann, deaf.play(undoAction()));
  expect(picture(stored(id))).toEqual(picture(hearing.element(id)?.toJS() as Partial<QVElement>));
});
