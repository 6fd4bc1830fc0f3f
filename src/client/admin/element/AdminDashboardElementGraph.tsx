import { partition } from 'es-toolkit';
import type { AdminElement } from '#common/api/adminApi.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { checkForHexRegExp } from '#common/validation/validators/valueValidators.ts';
import { useAdminData } from '../adminRequests.ts';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardSummaryTable } from '../components/AdminDashboardSummaryTable.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { AdminDashboardElementActions, CanvasOriginActions } from './AdminDashboardElementActions.tsx';
import { AdminElementLink, AdminElementTable, ElementKind } from './AdminElementTable.tsx';
import { fetchElementGraph } from './adminElementService.ts';
import { describePermission } from './describePermission.ts';

const getParentId = ({ location }: AdminElement) => location && getBoardIdFromTrashId(location.parentId);

const ElementList = ({ title, elements, reason }: { title: string; elements: AdminElement[]; reason: string }) =>
  elements.length > 0 && (
    <>
      <h2>{title}</h2>
      <AdminElementTable elements={elements} reason={reason} />
    </>
  );

export function AdminDashboardElementGraph({ elementId, reason }: { elementId: string; reason: string }) {
  const {
    data: [element, ...related] = [],
    loading,
    error,
    reload,
  } = useAdminData(fetchElementGraph, elementId, reason);
  if (!element) return <RequestStatus loading={loading} error={error ?? 'Element not found'} />;

  const { meta, acl = {} } = element;
  const parentId = getParentId(element);
  const [children, ancestors] = partition(related, (other) => getParentId(other) === elementId);

  return (
    <>
      <AdminDashboardHeader>
        <h1>Element</h1>
        <ElementKind element={element} />
      </AdminDashboardHeader>
      <AdminDashboardSummaryTable
        entries={{
          'Graph for': elementId,
          'Parent node': parentId ? <AdminElementLink id={parentId} reason={reason} /> : '-',
          Content: element.contentSummary,
          Creator: meta?.creator && <AdminDashboardUserFetchLink userId={meta.creator} />,
          Created: <AdminDashboardTimestamp timestamp={meta?.createdTime} />,
          Modifier: meta?.modifiedBy && <AdminDashboardUserFetchLink key={meta.modifiedBy} userId={meta.modifiedBy} />,
          Modified: <AdminDashboardTimestamp timestamp={meta?.modifiedTime} />,
          Platform: meta?.platform,
        }}
      />
      {Object.keys(acl).length > 0 && (
        <>
          <h2>Permissions</h2>
          <AdminTable
            rows={Object.entries(acl)}
            getKey={([id]) => id}
            columns={{
              Holder: ([id]) =>
                checkForHexRegExp.test(id) ? (
                  <AdminDashboardUserFetchLink userId={id} avatarSize={20} showEmail={false} />
                ) : (
                  id
                ),
              Rights: ([, value]) => describePermission(value),
            }}
          />
        </>
      )}
      {parentId && <AdminDashboardElementActions element={element} refreshGraph={reload} />}
      {isBoard(element) && <CanvasOriginActions boardId={elementId} refreshGraph={reload} />}
      <ElementList title="Ancestors" elements={ancestors} reason={reason} />
      <ElementList title="Children" elements={children} reason={reason} />
    </>
  );
}
