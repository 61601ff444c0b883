import { lookup as lookUp } from 'node:dns';
import { BlockList, isIP, type LookupFunction } from 'node:net';

const inner = new BlockList();
for (const [network, prefix] of [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.0.0.0', 24],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['224.0.0.0', 3],
] as const) {
  inner.addSubnet(network, prefix);
}
for (const [network, prefix] of [
  ['::', 128],
  ['::1', 128],
  ['64:ff9b::', 96],
  ['fc00::', 7],
  ['fe80::', 10],
  ['ff00::', 8],
] as const) {
  inner.addSubnet(network, prefix, 'ipv6');
}

/** False for addresses of this machine and of private networks. */
export function isPublicAddress(address: string): boolean {
  const family = isIP(address);
  return family !== 0 && !inner.check(address, family === 4 ? 'ipv4' : 'ipv6');
}

/** True for an https URL that this server may call although a client chose it. */
export function isPublicUrl(text: string): boolean {
  if (!URL.canParse(text)) return false;
  const { hostname, protocol, username } = new URL(text);
  if (protocol !== 'https:' || username) return false;
  const address = hostname.replace(/^\[|\]$/g, '');
  return isIP(address)
    ? isPublicAddress(address)
    : hostname.includes('.') && !hostname.endsWith('.localhost');
}

/** DNS lookup for outgoing connections; refuses host names that resolve to private addresses. */
export const lookupPublic: LookupFunction = (hostname, options, done) => {
  lookUp(hostname, { ...options, all: true }, (error, addresses) => {
    const [first] = addresses ?? [];
    if (error || !first) return done(error ?? new Error(`No address for ${hostname}`), '');
    if (!addresses.every(({ address }) => isPublicAddress(address))) {
      return done(new Error(`${hostname} lies in a private network`), '');
    }
    if (options.all) done(null, addresses);
    else done(null, first.address, first.family);
  });
};
