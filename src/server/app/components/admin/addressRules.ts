/*
 * Keeps the lists of banned and allowed addresses and turns away requests from a banned one. Both
 * lists share a table that holds each rule as JSON. The hook looks the address up at every
 * request, so a new or removed rule takes hold with the next one. Staff routes change the table
 * first and then call closeBanned for connections that are already open.
 */
import type { FastifyInstance } from 'fastify';
import { findAddressProblem } from '#common/admin/ipAddressChecks.ts';
import { type AddressList, getAddressListRoute, type IPAddressRule } from '#common/api/adminApi.ts';
import type { Database } from '#server/database/database.ts';
import type { GetCallerAddress } from '../../http/callerAddress.ts';
import { readText } from '../../http/input.ts';
import { badRequest, forbidden } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { readRuleOrigin, staffRoute } from './staffRoute.ts';

type RuleRow = { record: string };

const parseRule = (row: RuleRow): IPAddressRule => JSON.parse(row.record);

/**
 * An expired rule stays in the table and merely stops counting. Without expiresAt a rule never
 * runs out.
 */
function isInForce(db: Database, list: AddressList, address: string) {
  const row = db.get<RuleRow>('SELECT record FROM address_rules WHERE list = ? AND address = ?', list, address);
  return !!row && (parseRule(row).expiresAt ?? Number.POSITIVE_INFINITY) > Date.now();
}

export const saveAddressRule = (db: Database, list: AddressList, rule: IPAddressRule) =>
  db.run(
    'INSERT OR REPLACE INTO address_rules (list, address, record) VALUES (?, ?, ?)',
    ...[list, rule.ipAddress, JSON.stringify(rule)],
  );

/** This machine is never turned away, so a rule can always be taken back from it. */
export const isAddressBanned = (db: Database, address = '') =>
  !address.startsWith('127.') && isInForce(db, 'banned', address) && !isInForce(db, 'allowed', address);

export function turnAwayBannedAddresses(app: FastifyInstance, db: Database, getCallerAddress: GetCallerAddress) {
  // This hook runs before the body is read, so a banned caller can't make the server parse
  // anything.
  app.addHook('onRequest', async ({ raw }) => {
    if (isAddressBanned(db, getCallerAddress(raw))) throw forbidden('Requests from this address are blocked.');
  });
}

/**
 * The key of the answer follows the list's name, as in bannedAddresses. Expired rules are listed,
 * too.
 */
function createListRoutes(list: AddressList) {
  const getRules = ({ db }: UserCall) => ({
    [`${list}Addresses`]: db
      .all<RuleRow>('SELECT record FROM address_rules WHERE list = ? ORDER BY rowid', list)
      .map(parseRule),
  });

  function addRule(call: UserCall) {
    const ipAddress = readText(call.body, 'ipAddress')?.trim() ?? '';
    const problem = findAddressProblem(ipAddress);
    if (problem) throw badRequest(problem);
    // Only a rule in force is a duplicate. An expired one doesn't stop staff from adding the
    // address again.
    if (isInForce(call.db, list, ipAddress)) throw badRequest(`${ipAddress} is already on this list.`, 409);
    saveAddressRule(call.db, list, { ipAddress, ...readRuleOrigin(call) });
    call.publisher.closeBanned();
    return {};
  }

  function removeRule({ db, query, publisher }: UserCall) {
    // Removing an address that isn't listed deletes nothing and still succeeds.
    db.run('DELETE FROM address_rules WHERE list = ? AND address = ?', list, readText(query, 'ip') ?? '');
    publisher.closeBanned();
    return {};
  }

  const path = getAddressListRoute(list);
  return [staffRoute('GET', path, getRules), staffRoute('POST', path, addRule), staffRoute('DELETE', path, removeRule)];
}

export const addressRuleRoutes: Route[] = [...createListRoutes('banned'), ...createListRoutes('allowed')];
