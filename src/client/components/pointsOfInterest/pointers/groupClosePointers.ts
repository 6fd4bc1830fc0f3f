import { keyBy, sumBy } from 'es-toolkit';
import type { Margins } from '#common/maths/geometry/geometryTypes.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { PoiType } from '../pointsOfInterest.ts';
import { findPointerGroups, type PointerGroup } from './findPointerGroups.ts';
import type { Pointer } from './pointerTypes.ts';
import { getTargetCenter } from './utils/pointerOverflowUtils.ts';

/** A group is named by its members, so that another group is another pointer. */
const getMergedGroupId = (pointers: Pointer[]) =>
  pointers
    .map(({ id }) => id)
    .sort()
    .join('_');

function mergePointers(pointers: Pointer[]): Pointer {
  const [first] = pointers;
  if (pointers.length === 1) return first;
  const targetRect = getBoundingRect(pointers.map((pointer) => pointer.targetRect));
  return {
    id: getMergedGroupId(pointers),
    poiType: pointers.at(-1)?.poiType === PoiType.search ? PoiType.search : PoiType.activity,
    data: { count: sumBy(pointers, ({ data }) => data.count) },
    targetRect,
    targetPoint: getTargetCenter({ targetRect }),
  };
}

type MergeOptions = { groups: readonly PointerGroup[]; pointersMap: Readonly<Record<string, Pointer>> };

export const mergePointerGroups = ({ groups, pointersMap }: MergeOptions) =>
  groups.map(({ pointerIds }) => mergePointers(pointerIds.map((id) => pointersMap[id])));

/** One pointer for each group of targets that lie out of view in the same direction. */
export const groupClosePointers = (options: { pointers: readonly Pointer[]; layerRect: Margins }) =>
  mergePointerGroups({
    groups: findPointerGroups(options),
    pointersMap: keyBy(options.pointers, ({ id }) => id),
  });
