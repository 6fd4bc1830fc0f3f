import { isBuiltInExperiment } from '#common/experiments/defaultExperiments.ts';
import type { ExperimentRecord } from '#common/experiments/experimentsConstants.ts';
import { USER_GROUP_COUNT } from '#common/userGroups/getUserGroup.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardForm, AdminField, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardExperimentsSpecificUsers } from './AdminDashboardExperimentsSpecificUsers.tsx';
import { createExperiment, deleteExperimentById, updateExperiment } from './adminExperimentsService.ts';

const SWITCHES = [
  ['archived', 'Archived: off for everybody'],
  ['globalEnabled', 'Enabled for all users'],
  ['staffEnabled', 'Enabled for all staff users'],
  ['userGroupEnabled', 'Enabled for user groups'],
] as const;

const GROUP_FIELD = { type: 'number', min: 0, max: USER_GROUP_COUNT - 1, required: true };

const toRecord = (values: FormValues): ExperimentRecord => ({
  _id: values._id?.trim() ?? '',
  title: values.title ?? '',
  ...Object.fromEntries(SWITCHES.map(([name]) => [name, name in values])),
  userGroupMin: Number(values.userGroupMin),
  userGroupMax: Number(values.userGroupMax),
});

type ExperimentFormProps = { experiment?: ExperimentRecord; onSaveComplete: () => void };

export function AdminDashboardExperimentForm({ experiment, onSaveComplete }: ExperimentFormProps) {
  async function save(values: FormValues) {
    await (experiment ? updateExperiment(experiment._id, toRecord(values)) : createExperiment(toRecord(values)));
    onSaveComplete();
  }

  return (
    <>
      <h1>{experiment ? 'Edit experiment' : 'Create experiment'}</h1>
      <AdminDashboardForm submitLabel="Save" onSubmit={save}>
        <AdminField label="ID" name="_id" required disabled={!!experiment} defaultValue={experiment?._id} />
        <AdminField label="Title" name="title" required defaultValue={experiment?.title} />
        {SWITCHES.map(([name, label]) => (
          <AdminField key={name} type="checkbox" label={label} name={name} defaultChecked={experiment?.[name]} />
        ))}
        <AdminField
          {...GROUP_FIELD}
          label="From group"
          name="userGroupMin"
          defaultValue={experiment?.userGroupMin ?? 0}
        />
        <AdminField
          {...GROUP_FIELD}
          label="To group"
          name="userGroupMax"
          defaultValue={experiment?.userGroupMax ?? 9}
        />
      </AdminDashboardForm>
      {experiment && !isBuiltInExperiment(experiment._id) && (
        <ActionButton
          destructive
          title="Delete this experiment"
          action={() => deleteExperimentById(experiment._id).then(onSaveComplete)}
        />
      )}
      {experiment && <AdminDashboardExperimentsSpecificUsers _id={experiment._id} />}
    </>
  );
}
