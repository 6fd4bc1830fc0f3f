import type { ElementId } from '#common/elements/elementModel.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { canRead, hasPermission } from '#common/permissions/permissionUtil.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import type { Fields } from '../../http/input.ts';
import { forbidden } from '../../http/refusals.ts';
import { listOf, record, shortText, text } from '../../parsers.ts';
import { getPermission, requirePermission } from '../permissions/rights.ts';
import { type ActionContext, type ActionHandler, type Relay, toChannels } from '../socket/actionHandler.ts';

/** Elements, each with a board that is to be told. */
type Places = Iterable<readonly [ElementId, ElementId]>;

const parseIds = listOf(shortText);

/**
 * The elements that the sender may take into hand, each with its board. A selection takes an element from everybody
 * else, so one that could not be changed is left out; so is an unknown one, which is not worth waiting for.
 */
function findSelectable({ elements, holder }: ActionContext, ids: ElementId[], onUnreadable?: () => never) {
  const boardIds = new Map<ElementId, ElementId>();
  for (const id of ids) {
    const row = elements.getRow(id);
    if (!row) continue;
    const boardId = row.boardId ?? id;
    const permission = getPermission(elements, holder, boardId);
    if (hasPermission(getRequiredSavePermission(row.elementType), permission)) boardIds.set(id, boardId);
    else if (!canRead(permission) && !canRead(getPermission(elements, holder, id))) onUnreadable?.();
  }
  return boardIds;
}

function refuse(): never {
  throw forbidden();
}

const relayIds =
  (places: Places, fields?: Fields): Relay =>
  (receiver) => {
    const ids = [...places].filter(([, boardId]) => receiver.hears(getLiveActivityChannel(boardId))).map(([id]) => id);
    return ids.length > 0 ? { ...fields, ids: [...new Set(ids)] } : undefined;
  };

export const handleSelect: ActionHandler = (action, context) => {
  const boardIds = findSelectable(context, parseIds(action.ids), refuse);
  context.afterCommit(() => context.presence.select(context.session, boardIds));
  return relayIds(boardIds);
};

/**
 * Letting go is never refused. It is told where the selection was, and where the element lies by now, but not of what the
 * same person has in hand in another window.
 */
function letGo(ids: Iterable<ElementId>, context: ActionContext): Relay {
  const { presence, session, afterCommit } = context;
  const released = new Set([...ids].filter((id) => !presence.isHeldElsewhere(session, id)));
  const places = [...findSelectable(context, [...released]), ...presence.getWindow(session).selections];
  afterCommit(() => presence.deselect(session, ids));
  return relayIds(places.filter(([id]) => released.has(id)));
}

export const handleDeselect: ActionHandler = (action, context) => letGo(parseIds(action.ids), context);

export const handleDeselectAll: ActionHandler = (_action, context) =>
  letGo([...context.presence.getWindow(context.session).selections.keys()], context);

const parseForceDeselect = record({ userId: text, ids: parseIds });

/** Here `userId` is the one who loses the selection. */
export const handleForceDeselect: ActionHandler = (action, context) => {
  const { userId, ids } = parseForceDeselect(action);
  const boardIds = findSelectable(context, ids, refuse);
  for (const boardId of new Set(boardIds.values())) {
    requirePermission(context.elements, context.holder, boardId, ACCESS_BITS.SAVE);
  }
  context.afterCommit(() => context.presence.release(userId, [...boardIds.keys()]));
  return relayIds(boardIds, { userId });
};

export const handleEditing: ActionHandler = (action, context) => {
  const id = text(action.id);
  return toChannels([...findSelectable(context, [id], refuse).values()].map(getLiveActivityChannel), { id });
};
