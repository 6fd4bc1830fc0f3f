import { AdminDashboardForm, AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardMessageBox } from '../components/AdminDashboardMessageBox.tsx';

export const AdminDashboardElementConfirmation = ({ onConfirmation }: { onConfirmation: (reason: string) => void }) => (
  <AdminDashboardForm
    className="AdminDashboardElementConfirmation"
    waitsForInput
    onSubmit={async ({ reason = '' }) => onConfirmation(reason)}
  >
    <AdminDashboardMessageBox type="warning">Warning: This will be publicly logged</AdminDashboardMessageBox>
    <p className="disclaimer">
      Please ensure that you have a valid reason before searching through a user's content and consent from the user
      before viewing their content.
    </p>
    <AdminField
      label="Reason for access:"
      name="reason"
      placeholder="E.g. Link to the support conversation"
      required
      autoFocus
    />
  </AdminDashboardForm>
);
