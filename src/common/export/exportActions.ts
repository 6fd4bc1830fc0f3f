import { BOARD_EXPORT_MEDIA, BOARD_EXPORT_MEDIA_RESET } from './exportConstants.ts';

/** `sessionId` is that of the window which asked for the archive. One that could not be built has no address. */
export type BoardExport = { fileName: string; downloadUrl: string | null; sessionId: string };

export const notifyBoardExport = (archive: BoardExport & { id: string; userId: string }) =>
  ({ type: BOARD_EXPORT_MEDIA, ...archive }) as const;

export const boardExportReset = ({ boardId }: { boardId: string }) =>
  ({ type: BOARD_EXPORT_MEDIA_RESET, id: boardId }) as const;

export type BoardExportAction = ReturnType<typeof notifyBoardExport | typeof boardExportReset>;
