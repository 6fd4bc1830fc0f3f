import { omit, pick } from 'es-toolkit';
import { ADMIN_EXPERIMENTS_ROUTE, ADMIN_USERS_ROUTE, FEATURE_CHOICES } from '#common/api/adminApi.ts';
import { isBuiltInExperiment } from '#common/experiments/defaultExperiments.ts';
import type { ExperimentRecord } from '#common/experiments/experimentsConstants.ts';
import { USER_GROUP_COUNT } from '#common/userGroups/getUserGroup.ts';
import { USER_UPDATE } from '#common/users/userConstants.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { readFlag, readList } from '../../http/input.ts';
import { badRequest, notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { anyFields, flag, number, oneOf, optional, record, text } from '../../parsers.ts';
import { requireNamedUser, staffRoute } from '../admin/staffRoute.ts';
import type { StoredUser } from '../users/userStore.ts';
import { toOwnView } from '../users/userViews.ts';

function parseId(value: unknown) {
  const id = text(value);
  // An id is a key of the users' flags, so it must not be one that every object has.
  if (/^[a-z][a-z\d]{0,63}$/i.test(id) && !(id in Object.prototype)) return id;
  throw badRequest('An ID is made of letters and digits, and starts with a letter.');
}

function parseGroup(value: unknown) {
  const group = number(value);
  if (Number.isInteger(group) && group >= 0 && group < USER_GROUP_COUNT) return group;
  throw badRequest(`User groups run from 0 to ${USER_GROUP_COUNT - 1}.`);
}

const parseFields = record<ExperimentRecord>({
  _id: parseId,
  title: text,
  archived: optional(flag),
  globalEnabled: optional(flag),
  staffEnabled: optional(flag),
  userGroupEnabled: optional(flag),
  userGroupMin: optional(parseGroup),
  userGroupMax: optional(parseGroup),
});

function parseExperiment(value: unknown) {
  const experiment = parseFields(value);
  const { userGroupEnabled, userGroupMin: min, userGroupMax: max } = experiment;
  if (userGroupEnabled && (min === undefined || max === undefined || min > max))
    throw badRequest('The range of user groups must not be empty.');
  return experiment;
}

function requireExperiment({ experiments, params }: UserCall) {
  const experiment = experiments.get(params.experimentId ?? '');
  if (!experiment) throw notFound('There is no such experiment.');
  return experiment;
}

const listExperiments = ({ experiments, query }: UserCall) => ({
  experiments: experiments.getAll().filter(({ archived }) => !archived || readFlag(query, 'archived')),
});

function describeSwitches(user: StoredUser, experiments: UserCall['experiments']) {
  const changes = pick(toOwnView(user, experiments), ['flags', 'experiments']);
  return { type: USER_UPDATE, userId: user._id, changes, personal: true };
}

/** Every open window learns what is now on for its user. */
function announceSwitches({ users, experiments, publisher }: UserCall) {
  publisher.announce(({ getReader }) => {
    const user = users.get(getReader().holder.userId ?? '');
    return user && describeSwitches(user, experiments);
  });
}

function createExperiment(call: UserCall) {
  const { experiments, body } = call;
  const experiment = parseExperiment(body.experiment);
  if (experiments.get(experiment._id)) throw badRequest('An experiment with this ID already exists.', 409);
  experiments.save(experiment);
  announceSwitches(call);
  return { experiment };
}

function updateExperiment(call: UserCall) {
  const stored = requireExperiment(call);
  const experiment = parseExperiment({ ...stored, ...anyFields(call.body.experiment), _id: stored._id });
  call.experiments.save(experiment);
  announceSwitches(call);
  return { experiment };
}

function deleteExperiment(call: UserCall) {
  const experiment = requireExperiment(call);
  if (isBuiltInExperiment(experiment._id)) throw badRequest('A built-in experiment can only be archived.');
  call.experiments.remove(experiment._id);
  announceSwitches(call);
  return { experiment };
}

/** Tells the user's windows, and answers whether anything changed. */
function setFlag({ users, experiments, publisher }: UserCall, user: StoredUser, id: string, value?: boolean) {
  const { _id: userId, flags: held = {} } = user;
  if (held[id] === value) return false;

  const flags = value === undefined ? omit(held, [id]) : { ...held, [id]: value };
  users.update(userId, { flags });
  publisher.publish([getPersonalUserChannel(userId)], describeSwitches({ ...user, flags }, experiments));
  return true;
}

function updateUsers(call: UserCall) {
  const { _id } = requireExperiment(call);

  function setFlags(key: string, value?: boolean) {
    let count = 0;
    for (const email of readList(call.body, key)) {
      const user = call.users.getByEmail(email);
      if (user && setFlag(call, user, _id, value)) count += 1;
    }
    return count;
  }

  return { result: { addedUsers: setFlags('addUserEmails', true), removedUsers: setFlags('removeUserEmails') } };
}

function updateFeature(call: UserCall) {
  const choice = oneOf(FEATURE_CHOICES)(call.body.status);
  const value = choice === 'unset' ? undefined : choice === 'enabled';
  setFlag(call, requireNamedUser(call), requireExperiment(call)._id, value);
  return {};
}

const EXPERIMENT_ROUTE = `${ADMIN_EXPERIMENTS_ROUTE}/:experimentId`;

export const experimentRoutes: Route[] = [
  staffRoute('GET', ADMIN_EXPERIMENTS_ROUTE, listExperiments),
  staffRoute('POST', ADMIN_EXPERIMENTS_ROUTE, createExperiment),
  staffRoute('PUT', EXPERIMENT_ROUTE, updateExperiment),
  staffRoute('DELETE', EXPERIMENT_ROUTE, deleteExperiment),
  staffRoute('PUT', `${EXPERIMENT_ROUTE}/users`, updateUsers),
  staffRoute('PUT', `${ADMIN_USERS_ROUTE}/:userId/feature/:experimentId`, updateFeature),
];
