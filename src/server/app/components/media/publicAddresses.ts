/*
 * Decides whether an address is public, with opposite defaults: IPv4 counts as public unless it is
 * listed as reserved, IPv6 only inside one global range, less its reserved parts.
 */
import { BlockList, isIPv4 } from 'node:net';

function listRanges(family: 'ipv4' | 'ipv6', ranges: string[]) {
  const list = new BlockList();
  for (const [network = '', prefix] of ranges.map((range) => range.split('/'))) {
    list.addSubnet(network, Number(prefix), family);
  }
  return list;
}

const RESERVED_V4 = listRanges('ipv4', [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.0.2.0/24',
  '192.88.99.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '198.51.100.0/24',
  '203.0.113.0/24',
  '224.0.0.0/3',
]);

const GLOBAL_V6 = listRanges('ipv6', ['2000::/3']);

/** Reserved parts of the global range: tunnels that carry an IPv4 address, and the ranges for documentation. */
const RESERVED_V6 = listRanges('ipv6', ['2001::/23', '2001:db8::/32', '2002::/16', '3fff::/20']);

/**
 * An IPv6 address in the form that maps an IPv4 one begins with zeros, so it lies outside the
 * global range and is not public, whatever the inner address is.
 */
export const isPublicAddress = (address: string) =>
  isIPv4(address)
    ? !RESERVED_V4.check(address, 'ipv4')
    : GLOBAL_V6.check(address, 'ipv6') && !RESERVED_V6.check(address, 'ipv6');
