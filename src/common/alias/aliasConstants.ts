/*
 * Gives an alias the same display name as a board.
 */
import { BOARD_DISPLAY_NAME } from '../boards/boardConstants.ts';

export const ALIAS_DISPLAY_NAME = BOARD_DISPLAY_NAME;
