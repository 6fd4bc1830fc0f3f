import { AccessDeniedActions } from '#client/components/error/contents/AccessDeniedActions.tsx';

export const ElementAccessDeniedModal = () => (
  <div className="ElementAccessDeniedModal">
    <h2>You don't have permission to view this element</h2>
    <AccessDeniedActions />
  </div>
);
