import { type ExperimentUsersResult, ADMIN_EXPERIMENTS_ROUTE as url } from '#common/api/adminApi.ts';
import type { ExperimentRecord } from '#common/experiments/experimentsConstants.ts';
import { http } from '../../utils/services/http/http.ts';

export const fetchAllExperiments = async (archived = false) =>
  (await http<{ experiments: ExperimentRecord[] }>({ url, params: { archived } })).data.experiments;

export const createExperiment = (experiment: ExperimentRecord) => http({ method: 'POST', url, data: { experiment } });

export const updateExperiment = (id: string, experiment: ExperimentRecord) =>
  http({ method: 'PUT', url: `${url}/${id}`, data: { experiment } });

export const deleteExperimentById = (id: string) => http({ method: 'DELETE', url: `${url}/${id}` });

export async function updateExperimentUsers(id: string, addUserEmails: string[], removeUserEmails: string[]) {
  const data = { addUserEmails, removeUserEmails };
  return (await http<{ result: ExperimentUsersResult }>({ method: 'PUT', url: `${url}/${id}/users`, data })).data
    .result;
}
