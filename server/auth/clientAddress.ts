import { BlockList, isIP, isIPv6 } from 'node:net';

const ownMachine = new BlockList();
ownMachine.addSubnet('127.0.0.0', 8, 'ipv4');
ownMachine.addAddress('::1', 'ipv6');

/** IPv4 addresses can be written as IPv6 ones. */
const plain = (address: string) => address.trim().replace(/^::ffff:(?=\d+\.)/i, '');

const isOwnMachine = (address: string) => ownMachine.check(address, isIPv6(address) ? 'ipv6' : 'ipv4');

/** The first 48 bits: providers leave up to all others to one subscriber. */
function subscriberOf(address: string): string {
  if (!isIPv6(address)) return address;
  const [start = '', end] = address.split('::');
  const groups = start.split(':').filter(Boolean);
  const rest = end?.split(':').filter(Boolean) ?? [];
  const zeros = Array.from({ length: Math.max(0, 8 - groups.length - rest.length) }, () => '0');
  const network = [...groups, ...zeros, ...rest].slice(0, 3);
  return network.map((group) => Number.parseInt(group, 16).toString(16)).join(':');
}

/**
 * From where a request comes, to count by. A proxy adds the address that it sees to the end of "X-Forwarded-For"; what
 * stands before it can be invented, and without a known proxy all of it. Null when the request comes from this machine.
 */
export function clientAddress(
  remoteAddress: string | undefined,
  forwardedFor: string | string[] | undefined,
  proxies: readonly string[],
): string | null {
  const isProxy = (address: string) => isOwnMachine(address) || proxies.includes(address);
  const forwarded = [forwardedFor ?? []].flat().join(',').split(',').map(plain);
  let address = plain(remoteAddress ?? '');
  while (isIP(address) && isProxy(address)) {
    const before = forwarded.pop();
    if (!before || !isIP(before)) return null;
    address = before;
  }
  return isIP(address) ? subscriberOf(address) : null;
}
