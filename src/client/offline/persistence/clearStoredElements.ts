import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { clearAllElementsFromQvObjectsIdb } from '../idb/qvObjectsIdb/qvObjectsIdb.ts';

/** Empties the element database from a page that feeds no worker. Never rejects. */
export const clearStoredElements = () =>
  clearAllElementsFromQvObjectsIdb().catch((error) =>
    manuallyReportError({ errorMessage: 'Failed to clear the stored elements', level: ROLLBAR_LEVELS.WARNING, error }),
  );
