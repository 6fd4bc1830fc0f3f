import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { navigateBack, replace } from '../../routing/routingActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { getAdminElementPath } from '../adminPaths.ts';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { AdminDashboardElementConfirmation } from './AdminDashboardElementConfirmation.tsx';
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
      <AdminDashboardElementConfirmation
        onConfirmation={(given) => dispatch(replace(getAdminElementPath(elementId, given)))}
      />
    </>
  );
}
