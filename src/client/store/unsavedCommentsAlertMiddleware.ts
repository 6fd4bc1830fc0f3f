import { isAction } from '#common/actionUtils.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { isHashHistoryPlatform } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { isModalOverBoard } from '../routing/routePaths.ts';
import type { LocationChangeAction } from '../routing/routingActions.ts';
import { LOCATION_CHANGE } from '../routing/routingConstants.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

export const getUnsavedCommentsQuestion = (count: number) =>
  count > 1
    ? 'You have unsaved comments. Do you want to discard them?'
    : 'You have an unsaved comment. Do you want to discard it?';

/** Asks before a navigation loses comment drafts. When the change is dropped, the address goes back by itself. */
export const createUnsavedCommentsAlertMiddleware =
  (getUnsavedCount: (state: RootState) => number, confirm: (question: string) => boolean): AppMiddleware =>
  ({ getState }) =>
  (next) =>
  (action) => {
    if (!isAction<LocationChangeAction>(action, LOCATION_CHANGE)) return next(action);
    const count = getUnsavedCount(getState());
    // A search, a modal or a new title changes the address too, and loses nothing.
    const { pathname } = action.payload;
    const staysOnBoard = isModalOverBoard(pathname) || pathname.split('/')[1] === getCurrentBoardId(getState());
    if (count === 0 || staysOnBoard) return next(action);

    // In the apps a step back is easily made by accident, and is refused without a question.
    const isStepBack = action.payload.action === 'POP' && !action.isUndo;
    if (isStepBack && isHashHistoryPlatform(getPlatformDetailsSelector(getState()))) return undefined;
    return confirm(getUnsavedCommentsQuestion(count)) ? next(action) : undefined;
  };
