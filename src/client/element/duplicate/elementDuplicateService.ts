import {
  DUPLICATE_ELEMENTS_ROUTE,
  type DuplicateElementsRequest,
  ELEMENTS_REQUEST_TIMEOUT,
  ELEMENTS_ROUTE,
  type ElementDuplication,
} from '#common/api/elementsApi.ts';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getPermissionTokens } from '../../utils/permissions/permissionsSelector.ts';
import { http } from '../../utils/services/http/http.ts';
import { type CopyRequest, createDuplicates, hasContentsToDuplicate } from '../actions/elementCopyActions.ts';
import { RefusedEditError } from '../actions/RefusedEditError.ts';
import { requestElements } from '../elementRequests.ts';
import { duplicationComplete, duplicationProcessing, individualDuplication } from './elementDuplicateActions.ts';

/** The pauses before each look; about half a minute together. */
const SAVE_CHECK_DELAYS = [20, 100, 300, 1000, 2000, 4000, 8000, 16_000];

/** Copies travel over the socket, which in the desktop build is the shell's, so only the service can tell that they are saved. */
const waitUntilSaved =
  (elementIds: string[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    for (const pause of SAVE_CHECK_DELAYS) {
      await delay(pause);
      const { elements } = await dispatch(requestElements(ELEMENTS_ROUTE, { elementIds }));
      if (elementIds.every((id) => elements[id])) return;
    }
    throw new Error('The copy has not been saved, so its contents cannot be copied.');
  };

/** Has the service copy what lies inside the originals into copies that have just been created. */
export const duplicateContents =
  (elements: ElementDuplication[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const copyIds = elements.map(({ newElementId }) => newElementId);
    dispatch(duplicationProcessing(copyIds));
    try {
      await dispatch(waitUntilSaved(copyIds));
      const data: DuplicateElementsRequest = { elements, tokens: getPermissionTokens(getState()).toArray() };
      await http({ url: DUPLICATE_ELEMENTS_ROUTE, method: METHODS.POST, data, timeout: ELEMENTS_REQUEST_TIMEOUT });
    } finally {
      // The service reports this too, but not of a request that never reached it.
      dispatch(duplicationComplete(copyIds));
    }
  };

/**
 * Copies elements in one undo step and answers the copies. They are in the store at once; the promise waits for the
 * service to copy what lies inside boards, lists and threads. A `newElementId` that exists receives only those contents.
 */
export const duplicateElements =
  (requests: CopyRequest[], transactionId?: number): AppThunk<Promise<ElementDuplication[]>> =>
  async (dispatch) => {
    const copies = dispatch(createDuplicates(requests, transactionId));

    const [copy] = copies;
    if (copy && copies.length === 1) {
      dispatch(
        individualDuplication({ duplicateElementId: copy.newElementId, originalElementId: copy.originalElementId }),
      );
    }

    const containers = copies.filter(hasContentsToDuplicate);
    if (containers.length > 0) await dispatch(duplicateContents(containers));
    return copies;
  };

export const showDuplicationFailure =
  (error: unknown): AppThunk =>
  (dispatch) => {
    if (error instanceof RefusedEditError) return;
    manuallyReportError({ errorMessage: 'Failed to duplicate elements', error });
    dispatch(openErrorNotice({ errorNoticeId: ELEMENT_ERROR.DUPLICATION_FAILED }));
  };
