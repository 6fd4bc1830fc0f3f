import type { ElementDuplication } from '#common/api/elementsApi.ts';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getPermissionTokens } from '../../utils/permissions/permissionsSelector.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { type CopyRequest, createDuplicates, hasContentsToDuplicate } from '../actions/elementCopyActions.ts';
import { RefusedEditError } from '../actions/RefusedEditError.ts';
import { getElements } from '../selectors/elementSelector.ts';
import {
  contentsDuplication,
  duplicationComplete,
  duplicationProcessing,
  individualDuplication,
} from './elementDuplicateActions.ts';

/**
 * Has the service copy what lies inside the originals into copies that have just been created. The order takes its
 * turn among the edits in the send buffer, so it outlasts a lost connection and a reload as they do.
 */
export const duplicateContents =
  (elements: ElementDuplication[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const copyIds = elements.map(({ newElementId }) => newElementId);
    dispatch(duplicationProcessing(copyIds));
    dispatch(contentsDuplication(elements, getPermissionTokens(getState()).toArray()));
    await dispatch(waitForEditsSaved());
    dispatch(duplicationComplete(copyIds));
  };

/**
 * Copies elements in one undo step and answers the copies. They are in the store at once; the promise waits for the
 * service to copy what lies inside boards, lists and threads. A `newElementId` that exists receives only that.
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

/** Duplicates for a command of the user, who is told of a failure. Answers the ids of copies that are there at once. */
export const duplicateByCommand =
  (requests: Required<CopyRequest>[], transactionId: number): AppThunk<string[]> =>
  (dispatch, getState) => {
    dispatch(duplicateElements(requests, transactionId)).catch((error) => dispatch(showDuplicationFailure(error)));
    return requests.map(({ newElementId }) => newElementId).filter((id) => getElements(getState()).has(id));
  };
