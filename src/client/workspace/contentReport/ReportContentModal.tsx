import { RouteModalRoot } from '../../components/modal/RouteModalRoot.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { ReportContentForm } from './ReportContentForm.tsx';

export const ReportContentModal = ({ params: { boardId = '' }, close }: RouteViewProps & { close?: () => void }) => (
  <RouteModalRoot className="ReportContentModal" close={close}>
    <ReportContentForm boardId={boardId} close={close} />
  </RouteModalRoot>
);
