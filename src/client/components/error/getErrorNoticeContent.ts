/*
 * Finds the content for a notice by its id, along with two flags for the modal around it. The ids
 * come from the constants for boards, elements, attachments, users, the network and the socket,
 * and one is a plain string. An id that the map does not hold gets the content for unknown errors,
 * so a new error code shows something before it has an entry here.
 */
import type { ComponentType } from 'react';
import { ATTACHMENT_ERROR, BOARD_ERROR, ELEMENT_ERROR, USER_ERROR } from '#common/error/errorConstants.ts';
import { ERROR_CODES } from '#common/utils/http/httpConstants.ts';
import { SocketErrorNoticeId } from '../../utils/socket/socketConstants.ts';
import {
  BoardAccessDeniedErrorContent,
  BoardSimpleErrorContent,
  CanvasSizeErrorContent,
} from './contents/boardErrorContents.tsx';
import type { ErrorContentProps } from './contents/errorContentParts.tsx';
import {
  AppInitialisationErrorContent,
  AttachmentErrorContent,
  DuplicationErrorContent,
  FileInTextErrorContent,
  NoClientIdErrorContent,
  PasteErrorContent,
  TableTooLargeErrorContent,
  TimeoutErrorContent,
  UnknownErrorContent,
} from './contents/generalErrorContents.tsx';
import { LostTextErrorContent } from './contents/LostTextErrorContent.tsx';
import {
  BoardFullErrorContent,
  SocketActionErrorContent,
  SocketActionLimitExceededErrorContent,
  SocketClocksErrorContent,
  SocketNoChannelsErrorContent,
  SocketStorageErrorContent,
} from './contents/socketErrorContents.tsx';

export type ErrorNoticeContent = {
  /**
   * All contents take the same props, so whoever renders one need not know which id it was found
   * by.
   */
  component: ComponentType<ErrorContentProps>;
  withoutModalOverlay?: boolean;
  preventModalClose?: boolean;
};

/**
 * One shared object for the generic board error and for ids without an entry, so both give the
 * same reference.
 */
const DEFAULT_CONTENT: ErrorNoticeContent = { component: UnknownErrorContent };
/**
 * Spread into an entry to set both flags at once. An entry that needs just one of them sets it by
 * itself.
 */
const NEEDS_RELOAD = { withoutModalOverlay: true, preventModalClose: true };

/**
 * A `Map` finds nothing but its own entries, whereas a plain object would also answer to an id
 * such as "constructor". Should two constants ever have the same value, the later entry would win
 * without a warning.
 */
export const ERROR_CONTENT_MAP = new Map<string, ErrorNoticeContent>([
  [BOARD_ERROR.GENERIC_ERROR, DEFAULT_CONTENT],
  [SocketErrorNoticeId.NO_CHANNELS, { component: SocketNoChannelsErrorContent }],
  [SocketErrorNoticeId.ACTION_FAILURE, { component: SocketActionErrorContent, withoutModalOverlay: true }],
  [BOARD_ERROR.FULL, { component: BoardFullErrorContent }],
  // Its texts go when it is closed, so no stray key or press may do that.
  [SocketErrorNoticeId.LOST_TEXT, { component: LostTextErrorContent, preventModalClose: true }],
  [SocketErrorNoticeId.INSUFFICIENT_STORAGE, { component: SocketStorageErrorContent, withoutModalOverlay: true }],
  [SocketErrorNoticeId.CLOCKS_APART, { component: SocketClocksErrorContent, withoutModalOverlay: true }],
  [SocketErrorNoticeId.ACTION_LIMIT_EXCEEDED, { component: SocketActionLimitExceededErrorContent, ...NEEDS_RELOAD }],
  [BOARD_ERROR.DELETED, { component: BoardSimpleErrorContent }],
  [BOARD_ERROR.NOT_FOUND, { component: BoardSimpleErrorContent }],
  ['credentials_required', { component: BoardAccessDeniedErrorContent }],
  [BOARD_ERROR.ACCESS_DENIED, { component: BoardAccessDeniedErrorContent }],
  [BOARD_ERROR.TIMEOUT, { component: TimeoutErrorContent }],
  [BOARD_ERROR.CONNECTION_LOST, { component: TimeoutErrorContent }],
  [ERROR_CODES.NETWORK, { component: TimeoutErrorContent }],
  [ATTACHMENT_ERROR.GENERAL_ERROR, { component: AttachmentErrorContent }],
  [ELEMENT_ERROR.DUPLICATION_FAILED, { component: DuplicationErrorContent }],
  [ELEMENT_ERROR.PASTE_FAILED, { component: PasteErrorContent }],
  [ELEMENT_ERROR.FILE_PASTED_INTO_TEXT, { component: FileInTextErrorContent }],
  [ELEMENT_ERROR.TABLE_TOO_LARGE, { component: TableTooLargeErrorContent }],
  [USER_ERROR.APP_INIT_ERROR, { component: AppInitialisationErrorContent }],
  [USER_ERROR.NO_CLIENT_ID, { component: NoClientIdErrorContent }],
  [BOARD_ERROR.CANVAS_SIZE, { component: CanvasSizeErrorContent }],
]);

/**
 * No id, or an empty one, means that there is no notice and gives undefined; the default content
 * is for ids that are set but not in the map.
 */
export const getErrorNoticeContent = (errorNoticeId?: string) =>
  errorNoticeId ? (ERROR_CONTENT_MAP.get(errorNoticeId) ?? DEFAULT_CONTENT) : undefined;
