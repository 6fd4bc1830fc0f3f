// What a window does while it has no connection reaches the service after what others have done meanwhile.
import { expect, vi } from 'vitest';
import { updateSelectedElementsColor } from '#client/element/actions/elementColorActions.ts';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { assignTask, setElementDueDate } from '#client/element/task/pills/taskPillActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { shouldSyncAction } from '#client/utils/socket/prepareActionForServer.ts';
import { updateElementsColorDisplay } from '#client/workspace/toolbar/components/selectionTools/colorDisplayTool/colorDisplayActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementContent, ImQVElement, QVElement } from '#common/elements/elementModel.ts';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { it, type Scene, update } from '#server/testing/sharedBoard.ts';

/** Changes the element, which is as it was at first, and sends that when somebody else has changed it too. */
async function changeLate(
  { ann, bob, boardId }: Scene,
  element: Partial<QVElement> & { id: string },
  change: (element: ImQVElement) => AppThunk,
  others: ElementContent,
) {
  const store = createBoardStore(element);
  store.dispatch(change(store.element(element.id) as ImQVElement));
  await vi.dynamicImportSettled();
  const sent = JSON.stringify(store.dispatched.filter(shouldSyncAction)).replaceAll('"board', `"${boardId}`);

  await bob.send(update(element.id, others));
  const answers = [];
  for (const action of JSON.parse(sent)) answers.push(await ann.send(action));
  return answers;
}

const [red, black, blue] = ['#ff0000', '#000000', '#0000ff'].map((color) => getColorSwatchContent(color, 'RGB'));
const ink = { caption: toText('Ink of the pond') };
const recolour = (swatch: ImQVElement) => updateSelectedElementsColor({ color: '#000000', selectedElements: [swatch] });
const showAsHsl = (swatch: ImQVElement) => updateElementsColorDisplay({ elements: [swatch], colorDisplay: 'HSL' });

it.for<[string, (swatch: ImQVElement) => AppThunk, ElementContent, ElementContent]>([
  ['gets the name of its new colour', recolour, {}, black],
  ['keeps the name that somebody else has given it', recolour, ink, { ...black, ...ink }],
  ['keeps the colour that somebody else has given it', showAsHsl, blue, blue],
])('a colour swatch %s', async ([, change, others, expected], { scene }) => {
  const elementType = 'COLOR_SWATCH';
  const id = scene.seed.add(elementType, scene.boardId, { content: red });
  for (const answer of await changeLate(scene, { id, elementType, content: red }, change, others))
    expect(answer).toEqual({ status: 200 });
  expect(scene.stored(id)?.content).toMatchObject(expected);
});

it.for<[string, ElementContent, string]>([
  ['goes into the trash', { textContent: toText('Dig') }, 'TRASH'],
  [
    'stays when somebody else has gone on with it, since no trash lists it',
    { textContent: toText('Dig out') },
    'INBOX',
  ],
])('a removed to-do %s', async ([, others, section], { scene }) => {
  const { seed, boardId, stored } = scene;
  const listId = seed.add('TASK_LIST', boardId);
  const task = { elementType: 'TASK', location: inList(listId), content: { textContent: toText('Dig') } } as const;
  const id = seed.add('TASK', listId, task);
  const remove = (): AppThunk => (dispatch) => {
    dispatch(setElementDueDate(id, { dueDate: '2031-01-01', dueReminder: '9am', hasDueDateTime: false }));
    dispatch(assignTask(id, { assigneeId: 'ada', assigneeName: 'Ada' }));
    dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: id }));
  };
  const answers = await changeLate(scene, { id, ...task }, remove, others);
  expect(answers).toContainEqual({ status: 200, ...(section === 'INBOX' && { leftOutIds: [id] }) });
  expect(stored(id)?.location?.section).toBe(section);
});
