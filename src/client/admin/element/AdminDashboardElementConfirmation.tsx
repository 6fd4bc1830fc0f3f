import { AdminDashboardForm, AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardMessageBox } from '../components/AdminDashboardMessageBox.tsx';

export const AdminDashboardElementConfirmation = ({ onConfirmation }: { onConfirmation: (reason: string) => void }) => (
  <>
    <AdminDashboardMessageBox>Warning: This will be publicly logged</AdminDashboardMessageBox>
    <p>
      Please ensure that you have a valid reason before searching through a user's content and consent from the user
      before viewing their content.
    </p>
    <AdminDashboardForm waitsForInput onSubmit={async ({ reason = '' }) => onConfirmation(reason)}>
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
