import { isPrivateIp, isValidIp } from '../validation/validators/ipValidator.ts';

/** Why there can be no rule for an address, if anything speaks against it. */
export function findAddressProblem(address: string) {
  if (!address) return 'Must provide an IP address';
  if (!isValidIp(address)) return 'Not a valid IP address. Use the format x.x.x.x';
  return isPrivateIp(address) ? `${address} is a private/local IP. Make sure to use a public IP.` : undefined;
}
