import { isPlainObject, omitBy } from 'es-toolkit';
import { beforeAll, expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { createElementObject } from '#common/elements/elementRegistry.ts';
import type { StoredElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { isEmpty } from '#common/utils/immutableHelper.ts';
import { isRemoved } from '#server/app/components/elementStore/elementPath.ts';
import type { StoredElement } from '#server/app/components/elementStore/elementRows.ts';
import { getPermission } from '#server/app/components/permissions/rights.ts';
import { chooseCases } from '../support/chooseCases.ts';
import { pause } from '../support/fastTime.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';
import { createScene, loadWindows, openBoards } from '../support/twoWindows.ts';
import { UNDO_STEPS, WORKS } from '../support/undoSteps.ts';

beforeAll(loadWindows);

const mayRead = ({ stores: { elements } }: SteppedService, userId: string, id: ElementId) =>
  canRead(getPermission(elements, { userId }, id));

type Turn = { service: SteppedService; placeId: ElementId; privateId: ElementId };

/** What can become of the place from which an element comes. */
const CHANGES: Record<string, (turn: Turn) => void> = {
  'stays as it is': () => {},
  'is taken home': ({ service: { stores }, placeId, privateId }) => {
    const place = stores.elements.get(placeId) as StoredElement;
    stores.elements.save({ ...place, location: onCanvas(privateId, 40, 40) });
  },
  'is closed to Bea': ({ service: { stores }, placeId }) => {
    const place = stores.elements.get(placeId) as StoredElement;
    if (place.acl) stores.elements.save({ ...place, acl: { ada: 31 } });
  },
  'is opened to Cat': ({ service: { stores }, placeId }) => {
    const place = stores.elements.get(placeId) as StoredElement;
    if (place.acl) stores.elements.save({ ...place, acl: { ...place.acl, cat: 15 } });
  },
};

type MovedWorld = {
  step: string;
  type: StoredElementType;
  place: 'COLUMN' | 'BOARD';
  change: string;
  /** When Bea writes. */
  turn: 'before the step' | 'after it';
};

const MOVING_STEPS = ['drag to the shared board', 'drag into a column', 'trash', 'cut and paste'];
const MOVED_TYPES: StoredElementType[] = ['CARD', 'TASK_LIST', 'DOCUMENT', 'COLUMN', 'BOARD'];

const MOVED_WORLDS = MOVING_STEPS.flatMap((step) =>
  MOVED_TYPES.filter((type) => UNDO_STEPS[step].types.includes(type)).flatMap((type) =>
    (['COLUMN', 'BOARD'] as const)
      .filter((place) => place === 'BOARD' || !['COLUMN', 'BOARD'].includes(type))
      .flatMap((place) =>
        Object.keys(CHANGES).flatMap((change) =>
          (['before the step', 'after it'] as const).map((turn): MovedWorld => ({ step, type, place, change, turn })),
        ),
      ),
  ),
);

const describeWorld = ({ step, type, place, change, turn }: MovedWorld) =>
  `${step}: ${type}, whose ${place} ${change}; written in ${turn}`;

async function playMovedWorld(service: SteppedService, { step, type, place, change, turn }: MovedWorld) {
  const { elements, ids } = service.stores;
  const scene = createScene(service, { type, from: 'shared' });
  const placeId = ids.nextElementId();
  elements.save({
    _id: placeId,
    elementType: place,
    location: onCanvas(place === 'COLUMN' ? scene.sharedId : scene.homeId, 150, 40),
    content: { title: 'Old plans' },
    meta: { creator: 'ada' },
    acl: place === 'BOARD' ? { ada: 31, bea: 15 } : undefined,
  });
  const location = place === 'BOARD' ? onCanvas(placeId, 5, 5) : inList(placeId);
  elements.save({ ...(elements.get(scene.id) as StoredElement), location });
  const boardId = place === 'BOARD' ? placeId : scene.sharedId;
  const { ada, bea, until, settle, close } = await openBoards(service, scene, boardId);

  async function write(onBoardId: ElementId) {
    await until(bea.visit(onBoardId));
    const work = Object.values(WORKS).find(({ types, isNone }) => !isNone && types.includes(type));
    await until(work?.enter(bea, scene.id, 'her words'));
    await settle();
  }
  if (turn === 'before the step') await write(boardId);
  await until(UNDO_STEPS[step].act({ ...scene, window: ada }));
  await settle();
  if (turn === 'after it' && step !== 'trash') await write(scene.sharedId);
  CHANGES[change]({ service, placeId, privateId: scene.privateId });
  await until(bea.visit(scene.sharedId));
  await until(pause(20 * 60_000));
  const [couldBeaRead, couldCatRead] = ['bea', 'cat'].map((userId) => mayRead(service, userId, scene.id));
  ada.undo();
  await until(pause(300));
  await settle();
  close();

  const isKept = !couldBeaRead || (mayRead(service, 'bea', scene.id) && !isRemoved(elements, scene.id));
  const isShown = turn === 'after it' && step !== 'trash' && !couldCatRead && mayRead(service, 'cat', scene.id);
  return { isKept, isShown };
}

it('goes by the places as they are now', { timeout: 3_000_000 }, async () => {
  const faults: string[] = [];
  await playRounds(1, async ({ service }) => {
    for (const world of chooseCases(MOVED_WORLDS, describeWorld, 19)) {
      const { isKept, isShown } = await playMovedWorld(service, world);
      if (!isKept) faults.push(`lost: ${describeWorld(world)}`);
      if (isShown) faults.push(`shown: ${describeWorld(world)}`);
    }
  });
  expect(faults).toEqual([]);
});

type Step = { step: string; type: StoredElementType; from: 'shared' | 'private' };

const STEPS = Object.entries(UNDO_STEPS).flatMap(([step, { types, from: places }]) =>
  types.flatMap((type) => places.map((from): Step => ({ step, type, from }))),
);
const describeStep = ({ step, type, from }: Step) => `${step}: ${type} from ${from}`;

/** Steps of two parts, each of which is undone by itself. */
const DOUBLE_STEPS = ['keep in sync with another note'];

/** Set by the first edit of a table, and by the first synced copy that somebody makes. */
const PASSING_FIELDS = ['lineIds', 'timestamp', 'hasClones'];

/** Everything that belongs to somebody else and has to do with the element: a line to it, a shortcut, synced copies. */
function surround(
  { stores: { ids, elements } }: SteppedService,
  { type, from }: Step,
  id: ElementId,
  boardId: ElementId,
) {
  function add(elementType: StoredElementType, location: object | undefined, content: object, acl?: object) {
    const _id = ids.nextElementId();
    const whole = createElementObject({ id: _id, elementType, content })?.content;
    const meta = { creator: 'bea', vouchedBy: 'bea' };
    elements.save({ _id, elementType, location, content: whole, meta, acl } as never);
    return _id;
  }

  const beasId = add('BOARD', undefined, { title: "Bea's home" }, { bea: 31 });
  const isShared = from === 'shared';
  if (type === 'CARD' && isShared) add('CLONE', onCanvas(beasId, 5), { linkTo: id });
  if (type === 'BOARD') add('ALIAS', onCanvas(beasId, 5), { linkTo: id });
  if (type === 'BOARD' || type === 'COLUMN') {
    const place = type === 'BOARD' ? onCanvas(id, 5, 5) : inList(id, 5);
    const innerId = add('CARD', place, { textContent: toText('Inner') });
    if (isShared) add('CLONE', onCanvas(beasId, 25), { linkTo: innerId });
  }
  const otherId = add('CARD', onCanvas(boardId, 300, 50), { textContent: toText('Other') });
  if (['LINE', 'TASK', 'COMMENT_THREAD', 'ANNOTATION'].includes(type)) return;
  const [start, end] = [otherId, id].map((elementId, at) => ({ x: at * 30, y: at * 30, elementId, snapped: true }));
  add('LINE', onCanvas(boardId, 100, 50), { start, end, lineLabel: 'Why', lineLabelEnabled: true });
}

/** Each element as people find it. What was taken away reads like what was never there. */
function describeAll({ stores: { elements } }: SteppedService) {
  const inOrder = (key: string, value: unknown) => {
    if (PASSING_FIELDS.includes(key)) return undefined;
    return isPlainObject(value) ? Object.fromEntries(Object.entries(value as object).sort()) : value;
  };
  const rows = ['ada', 'bea'].flatMap((userId) => elements.getRowsOfUser(userId));
  return new Map(
    rows.map(({ id }) => {
      const { elementType, location, content = {}, acl } = elements.get(id) as StoredElement;
      const entered = omitBy(content, (value) => isEmpty(value) || value === false);
      const { x, y } = location?.position ?? {};
      return [id, JSON.stringify([elementType, location?.parentId, location?.section, x, y, acl, entered], inOrder)];
    }),
  );
}

it('leaves everything else as it was', { timeout: 3_000_000 }, async () => {
  const faults: string[] = [];
  await playRounds(1, async ({ service }) => {
    for (const chosen of chooseCases(STEPS, describeStep, 13)) {
      const scene = createScene(service, chosen);
      surround(service, chosen, scene.id, scene.boardId);
      const { ada, until, settle, close } = await openBoards(service, scene, scene.boardId);
      await settle();
      const before = describeAll(service);
      await until(UNDO_STEPS[chosen.step].act({ ...scene, window: ada }));
      await settle();
      for (const _part of DOUBLE_STEPS.includes(chosen.step) ? [1, 2] : [1]) {
        ada.undo();
        await until(pause(300));
        await settle();
      }
      await until(pause(1500));
      const after = describeAll(service);
      for (const [id, was] of before)
        if (after.get(id) !== was) faults.push(`changed: ${describeStep(chosen)}\n  ${was}\n  ${after.get(id)}`);
      close();
    }
  });
  expect(faults).toEqual([]);
});
