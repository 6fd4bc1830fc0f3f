import { Map, type MapOf } from 'immutable';

const ENABLE_PREVIEW_MODE = 'ENABLE_PREVIEW_MODE';

export const enableBoardPreview = () => ({ type: ENABLE_PREVIEW_MODE }) as const;

type BoardPreviewState = MapOf<{ enabled: boolean }>;

const initialState: BoardPreviewState = Map({ enabled: false });

/** Only a new page leaves the preview. */
export const boardPreviewReducer = (
  state = initialState,
  action: ReturnType<typeof enableBoardPreview>,
): BoardPreviewState => (action.type === ENABLE_PREVIEW_MODE ? state.set('enabled', true) : state);
