import { CONTENT_REPORTS_ROUTE, type ContentReportRequest } from '#common/api/contentReportsApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClosestPermissionId } from '../../utils/permissions/permissionsSelector.ts';
import { http } from '../../utils/services/http/http.ts';

export const submitContentReport =
  (report: Omit<ContentReportRequest, 'permissionId'>): AppThunk<Promise<unknown>> =>
  (_dispatch, getState) => {
    const permissionId = getClosestPermissionId(getState(), { elementId: report.boardId });
    return http({ url: CONTENT_REPORTS_ROUTE, method: METHODS.POST, data: { ...report, permissionId } });
  };
