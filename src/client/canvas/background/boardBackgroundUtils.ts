import { BOARD_BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { isColorText } from '#common/colors/colorConversionUtil.ts';
import { getPreset } from '#common/colors/colorPresetsUtil.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBackground } from '#common/elements/utils/elementPropertyUtils.ts';
import { getUserSetting, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';

const getBackgroundColor = (board: MaybeElement) => getBackground(board)?.color ?? undefined;

const prefersGrid = (user: MaybeUser) => !!getUserSetting(user, 'showGrid');

export const getIsCustomBackgroundColor = (board: MaybeElement) => isColorText(getBackgroundColor(board));

/** Answers nothing for a text that is no colour: stored content must not bring other CSS into the page. */
export const getBackgroundColorCssValue = (board: MaybeElement) =>
  getIsCustomBackgroundColor(board)
    ? getBackgroundColor(board)
    : getPreset(getBackgroundColor(board), BOARD_BACKGROUND_COLORS)?.css;

/** The board's own choice, else the user's. */
export const getShowBoardGrid = (board: MaybeElement, user: MaybeUser) =>
  getBackground(board)?.showGrid ?? prefersGrid(user);

export const getIsDefaultBackground = (board: MaybeElement, user: MaybeUser) =>
  !getBackgroundColor(board) && getShowBoardGrid(board, user) === prefersGrid(user);
