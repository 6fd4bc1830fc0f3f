import { difference } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { getHomeBoardIds } from './audience.ts';
import { couldEdit, getDeletion, inSection, restoreContents } from './deletedContents.ts';
import { type ChangeContext, toShownPlace } from './elementChecks.ts';
import { getContainingBoardId, saveEdited } from './elementWrites.ts';

/**
 * Brings back an element that somebody has gone on with before they could hear of its deletion: it was only deleted because
 * nobody else had anything in it. What had been in the trash stays deleted, and so does what staff have removed. Answers
 * the element if it is there now.
 */
export function recall(context: ChangeContext, id: ElementId): StoredElement | undefined {
  const { elements, session, publish } = context;
  const element = elements.get(id);
  if (!element?.location || !isDeleted(element)) return element;
  const { section, editors } = getDeletion(context, id);
  const isRecallable = section !== BoardSection.TRASH && editors.includes(element.meta?.modifiedBy ?? '');
  if (!section || !isRecallable || !couldEdit(context, id)) return undefined;

  const parent = recall(context, getBoardIdFromTrashId(element.location.parentId));
  if (!parent || isDeleted(parent)) return undefined;
  // It may have come back with its parent.
  const current = elements.get(id);
  if (!current?.location || !isDeleted(current)) return current;

  const { location } = inSection(current, section);
  const recalled = saveEdited(context, { ...current, location: location && toShownPlace(elements, parent, location) });
  refreshOriginalsOf(context, [recalled, ...restoreContents(context, id)]);
  const channels = [getPersonalUserChannel(session.userId), ...getHomeBoardIds(elements, id)];
  publish(channels, { type: ELEMENT_FORCE_LOAD, id: getContainingBoardId(elements, id) });
  return recalled;
}

/** Whether the changes put something into the element, other than its looks. */
export const bringsWork = ({ elementType, content }: StoredElement, changes: ElementContent) =>
  difference(getHandWork({ elementType, content: { ...content, ...changes } }), getHandWork({ elementType, content }))
    .length > 0;
