import { Refusal } from '../refusal.ts';

/**
 * The same server is reached under several addresses: localhost here, an address of the local network on a
 * phone. Records name uploaded files under one address that never changes, and each answer shows them
 * under the address that its reader uses.
 */
const storedOrigin = 'https://uploads.invalid';
export const uploadsPath = '/uploads/Nuvaro/';
const storedPrefix = storedOrigin + uploadsPath;

/** Where an uploaded file stands in records, such as "chat_upload/1f….png". */
export const storedUploadUrl = (path: string) => storedPrefix + path;

/** The path below the uploads folder, or null when the text is no upload of this server. */
export function uploadPathOf(storedUrl: string): string | null {
  return storedUrl.startsWith(storedPrefix) ? storedUrl.slice(storedPrefix.length) : null;
}

/** The addresses of all uploads that a stored text names. */
export const uploadsIn = (text: string): string[] =>
  text.match(/https:\/\/uploads\.invalid\/[^|\],\s]+/g) ?? [];

/** For texts on their way out, also whole JSON texts. */
export function showUploads(text: string, origin: string): string {
  // A function, because "$" has a meaning in a replacement text.
  return text.includes(storedPrefix) ? text.replaceAll(storedPrefix, () => origin + uploadsPath) : text;
}

/** For texts on their way in. */
export function storeUploads(text: string, origin: string): string {
  if (!text.includes(uploadsPath)) return text;
  const address = origin.replace(/^https?:/, '');
  return text
    .replaceAll(`http:${address}${uploadsPath}`, storedPrefix)
    .replaceAll(`https:${address}${uploadsPath}`, storedPrefix);
}

/** A name or an address, and a port. */
const host = /^[\w.:[\]-]{0,261}$/;

/** The address under which this request reached the server, also through a development server's proxy. */
export function requestOrigin(request: { host: string; protocol: string }): string {
  if (!host.test(request.host)) throw new Refusal('Invalid request');
  return `${request.protocol}://${request.host}`;
}
