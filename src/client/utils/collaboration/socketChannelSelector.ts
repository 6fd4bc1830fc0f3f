import { compact, uniq } from 'es-toolkit';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getLiveActivityChannel, getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import {
  aliasIdToPhysicalIdMapSelector,
  boardVisibleElementGraphSelector,
} from '../../element/selectors/elementGraphSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import {
  getCurrentUserId,
  getCurrentUserIsGuest,
  getCurrentUserQuickNotesRootId,
} from '../../user/currentUserSelector.ts';
import { breadcrumbSelector } from '../../workspace/breadcrumbs/breadcrumbSelector.ts';
import { getSidebarRootIds } from '../../workspace/sidebar/sidebarSelector.ts';
import { selectSocketConnection } from '../socket/socketConnectionSelector.ts';
import { getRemoteActiveCurrentlyViewedBoardIds, getTrackedUserIds } from './remoteUsersSelector.ts';

/** Boards that were joined before stay joined while fewer than this many are in use. */
const CONNECTED_BOARD_THRESHOLD = 10;

const storedBoardChannelsSelector = (state: RootState) => selectSocketConnection(state).get('boardChannels');

/** The current board, and those above it or on it that somebody is looking at. */
const activeBoardChannelSelector = createShallowSelector(
  getCurrentBoardId,
  breadcrumbSelector,
  boardVisibleElementGraphSelector,
  aliasIdToPhysicalIdMapSelector,
  getRemoteActiveCurrentlyViewedBoardIds,
  (boardId, { path }, visibleIds, aliasTargets, viewedIds) => {
    if (!boardId) return [];
    const idsOnBoard = (visibleIds[boardId] ?? []).map((id) => aliasTargets[id] ?? id);
    return uniq([boardId, ...[...path, ...idsOnBoard].filter((id) => viewedIds.includes(id))]);
  },
);

const connectedBoardChannelSelector = createShallowSelector(
  activeBoardChannelSelector,
  storedBoardChannelsSelector,
  (active, stored) => uniq([...active, ...stored]).slice(0, Math.max(active.length, CONNECTED_BOARD_THRESHOLD)),
);

const getQuickNotesChannels = createShallowSelector(
  getCurrentUserQuickNotesRootId,
  popupOpenSelector(PopupId.QUICK_NOTES),
  (rootId, isOpen) => [rootId, rootId && isOpen && getLiveActivityChannel(rootId)],
);

/** Every channel that the client should be joined to, and the boards among them. */
export const socketChannelSelector = createDeepSelector(
  getCurrentUserIsGuest,
  connectedBoardChannelSelector,
  getTrackedUserIds,
  getCurrentBoardId,
  getCurrentUserId,
  getQuickNotesChannels,
  getSidebarRootIds,
  (isGuest, boardChannels, trackedUserIds, boardId, userId, quickNotesChannels, sidebarRootIds) => {
    if (isGuest) return { channels: [], boardChannels: [] };

    const liveChannel = boardId && getLiveActivityChannel(boardId);
    const channels = [
      ...boardChannels,
      ...trackedUserIds,
      liveChannel,
      getPersonalUserChannel(userId),
      ...quickNotesChannels,
      ...sidebarRootIds,
    ];
    return { channels: uniq(compact(channels)), boardChannels };
  },
);
