import type { IncomingHttpHeaders } from 'node:http';
import { Refusal } from '../refusal.ts';

/**
 * The server has several origins: localhost on this machine, a network address for a phone. Stored records name
 * uploaded files under one fixed origin, and each response replaces it by the origin that the client uses.
 */
const storedOrigin = 'https://uploads.invalid';
export const uploadsPath = '/uploads/Nuvaro/';
const storedPrefix = storedOrigin + uploadsPath;

/** URL of an uploaded file in stored records; `path` such as "chat_upload/1f….png". */
export const storedUploadUrl = (path: string) => storedPrefix + path;

/** The path below the uploads folder, or null when the URL is no upload of this server. */
export function uploadPathOf(storedUrl: string): string | null {
  return storedUrl.startsWith(storedPrefix) ? storedUrl.slice(storedPrefix.length) : null;
}

/** URLs of all uploads in a stored text. */
export const uploadsIn = (text: string): string[] =>
  text.match(/https:\/\/uploads\.invalid\/[^|\],\s]+/g) ?? [];

export const namesUploads = (text: string) => text.includes(storedPrefix);

/** Replaces the stored origin by the client's; also works on whole JSON texts. */
export function showUploads(text: string, origin: string): string {
  // A function, because "$" is special in a replacement string.
  return namesUploads(text) ? text.replaceAll(storedPrefix, () => origin + uploadsPath) : text;
}

const storedBytes = Buffer.from(storedPrefix);

/** The same for a long UTF-8 text, which takes V8 much longer as a string. */
export function showUploadsInBytes(text: Buffer, origin: string): Buffer {
  const shown = Buffer.from(origin + uploadsPath);
  const parts: Buffer[] = [];
  let start = 0;
  for (let at = text.indexOf(storedBytes); at >= 0; at = text.indexOf(storedBytes, start)) {
    parts.push(text.subarray(start, at), shown);
    start = at + storedBytes.length;
  }
  return start === 0 ? text : Buffer.concat([...parts, text.subarray(start)]);
}

/** Replaces the client's origin by the stored one. */
export function storeUploads(text: string, origin: string): string {
  if (!text.includes(uploadsPath)) return text;
  const address = origin.replace(/^https?:/, '');
  return text
    .replaceAll(`http:${address}${uploadsPath}`, storedPrefix)
    .replaceAll(`https:${address}${uploadsPath}`, storedPrefix);
}

/** Host name or IP address, with an optional port. */
const validHost = /^[\w.:[\]-]{0,261}$/;

interface Requested {
  headers: IncomingHttpHeaders;
  host: string;
  protocol: string;
}

/**
 * The origin that the client used, also through a proxy. One that serves HTTPS says so in a header; a client that invents
 * it only gets links that do not work for him.
 */
export function requestOrigin({ headers, host, protocol }: Requested): string {
  if (!validHost.test(host)) throw new Refusal('Invalid request');
  const isSecure = /^(https|wss)\b/.test(String(headers['x-forwarded-proto']));
  return `${isSecure ? 'https' : protocol}://${host}`;
}
