import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { getCloneBoardIds, getHomeBoardIds } from '../elementChanges/audience.ts';
import type { ChangeContext } from '../elementChanges/elementChecks.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { hasCloneInUse } from './cloneRows.ts';

type Context = Pick<ChangeContext, 'elements' | 'publish'>;

export function publishHasClones({ elements, publish }: Context, id: ElementId) {
  const { content, meta } = elements.get(id) ?? {};
  publish([...getHomeBoardIds(elements, id), ...getCloneBoardIds(elements, id)], {
    type: ELEMENT_UPDATE,
    updates: [{ id, changes: { hasClones: Boolean(content?.hasClones) }, meta: { versionId: meta?.versionId } }],
    silent: true,
  });
}

/** Counts the clones anew, and stores and announces `hasClones` if it was wrong. */
export function refreshHasClones(context: Context, id: ElementId) {
  const { elements } = context;
  const original = elements.get(id);
  const hasClones = hasCloneInUse(elements, id);
  if (!original || isDeleted(original) || Boolean(original.content?.hasClones) === hasClones) return;

  const meta = { ...original.meta, versionId: createServerVersionId(original.meta?.versionId) };
  elements.save({ ...original, content: { ...original.content, hasClones }, meta });
  publishHasClones(context, id);
}

/** To be called with the elements that have come, gone or moved. Only the clones among them matter. */
export function refreshOriginalsOf(context: Context, changed: readonly StoredElement[]) {
  const originalIds = changed.filter(isClone).flatMap(({ content }) => content?.linkTo ?? []);
  for (const id of new Set(originalIds)) refreshHasClones(context, id);
}
