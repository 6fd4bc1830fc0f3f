import { ADMIN_ELEMENTS_ROUTE, type AdminElement } from '#common/api/adminApi.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { http } from '../../utils/services/http/http.ts';

const getRoute = (elementId: string, operation: string) =>
  `${ADMIN_ELEMENTS_ROUTE}/${encodeURIComponent(elementId)}/${operation}`;

/** The element, its ancestors nearest first, then its children. Empty for an unknown id. */
export const fetchElementGraph = async (elementId: string, reason: string) =>
  (
    await http<AdminElement[]>({
      url: getRoute(elementId, 'graph'),
      params: { reason: encodeURI(reason) },
      timeout: MINUTE,
    })
  ).data;

export const adminElementRestoreShallow = (elementId: string) =>
  http({ method: 'PUT', url: getRoute(elementId, 'shallow-restore') });

export const adminElementRestoreToRootBoard = (elementId: string) =>
  http({ method: 'PUT', url: getRoute(elementId, 'restore') });

export const adminMoveToBoard = (elementId: string, targetParentId: string) =>
  http({ method: 'PUT', url: getRoute(elementId, 'move'), data: { targetParentId } });

export const fixCanvasOriginHttp = (boardId: string) => http({ method: 'PUT', url: getRoute(boardId, 'fix-origin') });

export const undoCanvasOriginResetHttp = (boardId: string) =>
  http({ method: 'PUT', url: getRoute(boardId, 'restore-locations') });
