import { LIVE_DRAWING_SET_PATHS, LIVE_DRAWING_UPDATE_PATH } from '#common/drawings/liveDrawingConstants.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { CURSOR_STATUS, CURSOR_TYPES, CURSOR_UPDATE } from '#common/users/liveCursor/liveCursorConstants.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, clearable, listOf, number, oneOf, optional, type Parser, record, text } from '../../parsers.ts';

type LiveMessage = { requiredBits: number; parse: Parser<Fields> };

const parseCursor = record({
  x: optional(number),
  y: optional(number),
  status: optional(oneOf(Object.values(CURSOR_STATUS))),
  cursorType: optional(oneOf(Object.values(CURSOR_TYPES))),
});
const parsePaths = record({ paths: listOf(anyFields), editedDrawingId: clearable(text) });

/** What a client may show the others on its board, by action type. */
export const LIVE_MESSAGES = new Map<unknown, LiveMessage>([
  [CURSOR_UPDATE, { requiredBits: ACCESS_BITS.READ, parse: parseCursor }],
  [LIVE_DRAWING_SET_PATHS, { requiredBits: ACCESS_BITS.FEEDBACK, parse: parsePaths }],
  [LIVE_DRAWING_UPDATE_PATH, { requiredBits: ACCESS_BITS.FEEDBACK, parse: record({ path: anyFields }) }],
]);
