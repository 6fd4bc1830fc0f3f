import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import type { AdminElements, OrphanedContentGroupData, OrphanedContentResult } from '#common/api/adminApi.ts';
import { formatDate } from '#common/utils/formatDate.ts';
import { useAdminAction } from '../../adminRequests.ts';
import { ActionButton } from '../../components/ActionButton.tsx';
import { RequestStatus } from '../../components/AdminDashboardMessageBox.tsx';
import { AdminElementTable } from '../../element/AdminElementTable.tsx';
import {
  fetchOrphanedContent,
  permanentlyDeleteOrphanedContent,
  restoreOrphanedContent,
} from './adminContentService.ts';

type Access = { userId: string; reason: string };
type GroupProps = Access & { group: OrphanedContentGroupData; elements: AdminElements };

function OrphanedContentGroup({
  group: { id, lastUpdateTimestamp, childrenIds },
  elements,
  userId,
  reason,
}: GroupProps) {
  const [outcome, setOutcome] = useState<'Restored' | 'Removed'>();
  const [hasFailed, setHasFailed] = useState(false);
  const status = outcome?.toLowerCase() ?? (hasFailed ? 'failed' : 'initial');

  async function settle(request: Promise<unknown>, success: typeof outcome) {
    try {
      await request;
      setOutcome(success);
    } catch (error) {
      setHasFailed(true);
      throw error;
    }
  }

  return (
    <details className={`OrphanedContentGroup card ${status}`} open={!outcome}>
      <summary>
        <code title={id}>{id.slice(-4)}</code>
        <span>Last update: {formatDate(lastUpdateTimestamp, 'dd/mm/yy')}</span>
        <span>Child count: {childrenIds.length}</span>
        <output className="success">{outcome}</output>
      </summary>
      <AdminElementTable elements={childrenIds.flatMap((childId) => elements[childId] ?? [])} reason={reason} />
      {!outcome && (
        <div id={`actions-${id}`} className="AdminDashboardActionList actions">
          <ActionButton
            title="Restore to root board"
            action={() => settle(restoreOrphanedContent(userId, id), 'Restored')}
          />
          <ActionButton
            destructive
            title="Permanently delete elements"
            action={() => settle(permanentlyDeleteOrphanedContent(userId, id), 'Removed')}
          />
        </div>
      )}
    </details>
  );
}

export function AdminUserOrphanedContent({ userId, reason }: Access) {
  const [results, setResults] = useState<OrphanedContentResult>();
  const { busy, error, run } = useAdminAction();
  const load = () => run(() => fetchOrphanedContent(userId, reason).then(setResults));

  return (
    <>
      <h2>Orphaned content</h2>
      {!results && (
        <StyledButton className="primary" busy={busy} disabled={busy} onClick={load}>
          Fetch orphaned content
        </StyledButton>
      )}
      <RequestStatus error={error} />
      {results?.groups.length === 0 && <p>No orphaned content found</p>}
      {results?.groups
        .toSorted((first, second) => second.lastUpdateTimestamp - first.lastUpdateTimestamp)
        .map((group) => (
          <OrphanedContentGroup
            key={group.id}
            group={group}
            elements={results.elements}
            userId={userId}
            reason={reason}
          />
        ))}
    </>
  );
}
