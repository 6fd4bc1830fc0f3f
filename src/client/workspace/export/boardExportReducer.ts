import { Map } from 'immutable';
import type { BoardExport, BoardExportAction } from '#common/export/exportActions.ts';
import { BOARD_EXPORT_MEDIA, BOARD_EXPORT_MEDIA_RESET } from '#common/export/exportConstants.ts';

/** The finished archives that no window has dealt with yet, by board. */
type BoardExportState = Map<string, BoardExport>;

export function boardExportReducer(state: BoardExportState = Map(), action: BoardExportAction): BoardExportState {
  switch (action.type) {
    case BOARD_EXPORT_MEDIA: {
      const { fileName, downloadUrl, sessionId } = action;
      return state.set(action.id, { fileName, downloadUrl, sessionId });
    }
    case BOARD_EXPORT_MEDIA_RESET:
      return state.delete(action.id);
    default:
      return state;
  }
}
