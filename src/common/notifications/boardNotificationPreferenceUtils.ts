import type { ElementLike } from '../elements/elementModel.ts';
import { isRootBoardElement } from '../elements/utils/elementLocationUtils.ts';
import { getElementId } from '../elements/utils/elementPropertyUtils.ts';

export type BoardNotificationPreferences = { subscribed?: boolean };
export type BoardPreferencesEntry = { boardId: string; preferences: BoardNotificationPreferences };

/** The nearest choice on a branch, which runs upwards. A root board is always subscribed; null is no choice. */
export function getBoardNotificationPreference(
  branch: readonly ElementLike[],
  getChoice: (boardId: string) => boolean | undefined,
) {
  for (const element of branch) {
    const choice = isRootBoardElement(element) || getChoice(getElementId(element) ?? '');
    if (choice !== undefined) return choice;
  }
  return null;
}
