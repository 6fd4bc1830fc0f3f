/*
 * Keeps the rules that block application versions and decides whether a caller's version falls
 * under one of them. The routes list, add and remove rows of version_rules, where the record
 * column holds the whole rule as JSON. The check reads that table anew each time, so a change to
 * the rules counts from the next check on.
 */
import {
  ADMIN_VERSION_RULES_ROUTE,
  ALL_PLATFORMS,
  type AppVersionRule,
  VERSION_MODIFIERS,
} from '#common/api/adminApi.ts';
import { compareVersions } from '#common/utils/versionNumbers.ts';
import type { Database } from '#server/database/database.ts';
import { readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { oneOf, text } from '../../parsers.ts';
import { createObjectId } from '../ids/idSource.ts';
import { readRuleOrigin, staffRoute } from './staffRoute.ts';

const getRules = (db: Database) =>
  db
    .all<{ record: string }>('SELECT record FROM version_rules ORDER BY rowid')
    .map(({ record }): AppVersionRule => JSON.parse(record));

/**
 * The platform is a prefix of the application type, and types that begin with iphone- or ipad-
 * count as ios too. As a prefix, an empty platform would match every type, but addRule refuses it.
 */
const fitsPlatform = ({ platform }: AppVersionRule, appType: string) =>
  platform === ALL_PLATFORMS || appType.startsWith(platform) || (platform === 'ios' && /^(iphone|ipad)-/.test(appType));

/**
 * With rule version 2.0 and modifier <=, version 1.9 looks for < and matches, 2.0 looks for = and
 * matches, and 2.1 looks for > and does not.
 */
function fitsVersion(rule: AppVersionRule, version: string) {
  const order = compareVersions(version, rule.version);
  if (order === 0) return rule.modifier.includes('=');
  return rule.modifier.includes(order < 0 ? '<' : '>');
}

/** A caller who names no application type meets only the rules for all platforms. */
export const isVersionBlocked = (db: Database, version: string | undefined, appType = '') =>
  !!version && getRules(db).some((rule) => fitsPlatform(rule, appType) && fitsVersion(rule, version));

function addRule(call: UserCall) {
  const { db, body } = call;
  const platform = text(body.platform).trim();
  const version = text(body.version).trim();
  const modifier = oneOf(VERSION_MODIFIERS)(body.modifier);
  if (!platform) throw badRequest('Must provide a platform');
  if (!/^\d+(\.\d+)*$/.test(version)) throw badRequest('Not a valid version. Use the format x.x.x');

  const rule: AppVersionRule = { id: createObjectId(), platform, modifier, version, ...readRuleOrigin(call) };
  const condition = `${platform} ${modifier} ${version}`;
  const added = db.run(
    'INSERT OR IGNORE INTO version_rules (id, condition, record) VALUES (?, ?, ?)',
    ...[rule.id, condition, JSON.stringify(rule)],
  );
  // An ignored insert raises no error, so the falsy result is the only sign of a conflict.
  if (!added) throw badRequest('This rule already exists.', 409);
  return {};
}

function removeRule({ db, query }: UserCall) {
  // An unknown id deletes nothing and gets the same empty reply.
  db.run('DELETE FROM version_rules WHERE id = ?', readText(query, 'id') ?? '');
  return {};
}

export const versionRuleRoutes: Route[] = [
  staffRoute('GET', ADMIN_VERSION_RULES_ROUTE, ({ db }) => ({ rules: getRules(db) })),
  staffRoute('POST', ADMIN_VERSION_RULES_ROUTE, addRule),
  staffRoute('DELETE', ADMIN_VERSION_RULES_ROUTE, removeRule),
];
