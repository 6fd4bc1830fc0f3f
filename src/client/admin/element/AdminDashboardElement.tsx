import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { navigateBack, replace } from '../../routing/routingActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { getAdminElementPath } from '../adminPaths.ts';
import { AdminDashboardForm, AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { AdminDashboardMessageBox } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardElementGraph } from './AdminDashboardElementGraph.tsx';

/** Asks for a reason first. It then travels in the address, from one element to the next. */
export function AdminDashboardElement({ params: { elementId = '' }, location }: RouteViewProps) {
  const dispatch = useAppDispatch();
  const { reason } = location.query;
  if (reason && typeof reason === 'string') return <AdminDashboardElementGraph elementId={elementId} reason={reason} />;

  return (
    <>
      <AdminDashboardHeader>
        <h1>View the graph for {elementId}?</h1>
        <StyledButton onClick={() => dispatch(navigateBack())}>Back</StyledButton>
      </AdminDashboardHeader>
      <AdminDashboardMessageBox>Warning: This will be publicly logged</AdminDashboardMessageBox>
      <p>
        Please ensure that you have a valid reason before searching through a user's content and consent from the user
        before viewing their content.
      </p>
      <AdminDashboardForm onSubmit={async (values) => dispatch(replace(getAdminElementPath(elementId, values.reason)))}>
        <AdminField
          label="Reason for access:"
          name="reason"
          placeholder="E.g. Link to the support conversation"
          required
          autoFocus
        />
      </AdminDashboardForm>
    </>
  );
}
