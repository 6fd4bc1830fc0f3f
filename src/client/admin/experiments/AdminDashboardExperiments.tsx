import { useState } from 'react';
import type { ExperimentRecord } from '#common/experiments/experimentsConstants.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { useAdminData } from '../adminRequests.ts';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardModal } from '../components/AdminDashboardModal.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardExperimentForm } from './AdminDashboardExperimentForm.tsx';
import { fetchAllExperiments } from './adminExperimentsService.ts';

const loadExperiments = async () =>
  (await fetchAllExperiments(true)).sort((first, second) => Number(!!first.archived) - Number(!!second.archived));

function getExperimentDescription(experiment: ExperimentRecord): [text: string, state: 'enabled' | 'disabled'] {
  const {
    archived,
    globalEnabled,
    staffEnabled,
    userGroupEnabled,
    userGroupMin: min = 0,
    userGroupMax: max = 0,
  } = experiment;
  const groups = `Enabled for user groups ${min}-${max} (${max - min + 1}%)`;

  if (archived) return ['Archived', 'disabled'];
  if (globalEnabled) return ['Enabled for all users', 'enabled'];
  if (userGroupEnabled) return [staffEnabled ? `${groups}, all staff users` : groups, 'enabled'];
  return staffEnabled ? ['Enabled for all staff users', 'enabled'] : ['-', 'disabled'];
}

export function AdminDashboardExperiments() {
  const { data: experiments = [], loading, error, reload } = useAdminData(loadExperiments);
  const [editing, setEditing] = useState<{ experiment?: ExperimentRecord }>();

  function handleSaveComplete() {
    setEditing(undefined);
    void reload();
  }

  return (
    <>
      <AdminDashboardHeader>
        <h1>Experiments</h1>
        <StyledButton className="primary" onClick={() => setEditing({})}>
          Create experiment
        </StyledButton>
      </AdminDashboardHeader>
      <AdminTable
        rows={experiments}
        getKey={({ _id }) => _id}
        getRowClass={({ archived }) => (archived ? 'archived' : undefined)}
        columns={{
          ID: ({ _id }) => <code>{_id}</code>,
          Title: ({ title }) => title,
          Status: (experiment) => {
            const [text, state] = getExperimentDescription(experiment);
            return <span className={state}>{text}</span>;
          },
          Action: (experiment) => <LinkButton onClick={() => setEditing({ experiment })}>Edit</LinkButton>,
        }}
      />
      <RequestStatus loading={loading} error={error} />
      {editing && (
        <AdminDashboardModal closeModal={() => setEditing(undefined)}>
          <AdminDashboardExperimentForm experiment={editing.experiment} onSaveComplete={handleSaveComplete} />
        </AdminDashboardModal>
      )}
    </>
  );
}
