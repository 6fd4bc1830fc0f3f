import { useState } from 'react';
import type { FeatureChoice } from '#common/api/adminApi.ts';
import { ExperimentMatchStatus, getIsExperimentMatchedToUser } from '#common/experiments/experimentUtil.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { useAdminAction, useAdminData } from '../adminRequests.ts';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { fetchAllExperiments } from '../experiments/adminExperimentsService.ts';
import { updateFeature } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

const STATUS_TEXTS: Record<ExperimentMatchStatus, string> = {
  [ExperimentMatchStatus.DISABLED]: '-',
  [ExperimentMatchStatus.ENABLED_GLOBAL]: 'Globally enabled',
  [ExperimentMatchStatus.ENABLED_STAFF]: 'Staff enabled',
  [ExperimentMatchStatus.ENABLED_USER_GROUP]: 'Matching user group',
  [ExperimentMatchStatus.ENABLED_USER_FLAG]: 'Manually enabled',
  [ExperimentMatchStatus.DISABLED_ARCHIVED]: 'Archived',
  [ExperimentMatchStatus.DISABLED_USER_FLAG]: 'Manually disabled',
};

function getChoice(status: ExperimentMatchStatus): FeatureChoice {
  if (status === ExperimentMatchStatus.ENABLED_USER_FLAG) return 'enabled';
  return status === ExperimentMatchStatus.DISABLED_USER_FLAG ? 'disabled' : 'unset';
}

export function AdminDashboardUserSummaryFeatureList({ user, loadUser }: UserSectionProps) {
  const { data: experiments = [], loading, error } = useAdminData(fetchAllExperiments);
  const [editing, setEditing] = useState(false);
  const change = useAdminAction();

  const features = experiments.map((experiment) => {
    const [isOn, status] = getIsExperimentMatchedToUser(experiment, user);
    return { ...experiment, isOn, status };
  });
  const choose = (id: string, choice: FeatureChoice) =>
    change.run(() => updateFeature(user._id, id, choice).then(loadUser));

  return (
    <>
      <h2>Feature flags</h2>
      <LinkButton aria-pressed={editing} onClick={() => setEditing(!editing)}>
        View / manage all
      </LinkButton>
      <RequestStatus loading={loading} error={error ?? change.error} />
      <AdminTable<(typeof features)[number]>
        rows={features.filter(({ isOn }) => isOn || editing)}
        getKey={({ _id }) => _id}
        columns={{
          ID: ({ _id }) => <code>{_id}</code>,
          Title: ({ title }) => title,
          Status: ({ isOn, status }) => <span className={isOn ? 'enabled' : 'disabled'}>{STATUS_TEXTS[status]}</span>,
          ...(editing && {
            Override: ({ _id, status }) => (
              <select
                aria-label={_id}
                value={getChoice(status)}
                onChange={(event) => choose(_id, event.target.value as FeatureChoice)}
              >
                <option value="unset">-</option>
                <option value="enabled">Enabled</option>
                <option value="disabled">Disabled</option>
              </select>
            ),
          }),
        }}
      />
    </>
  );
}
