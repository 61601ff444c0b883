import { encodeText } from '../encodeText.ts';
import { ApiError } from './apiError.ts';

/** Builds a path from fixed text and ids, which may come from other people: apiPath`/rooms/${roomId}/join`. */
export const apiPath = (fixed: TemplateStringsArray, ...parts: (string | number)[]): string =>
  String.raw({ raw: fixed }, ...parts.map((part) => encodeText(String(part))));

/** An empty or dotted id would lead the call to another endpoint, with the user's own credentials. */
export function refuseStrayPath(path: string) {
  const [, ...parts] = path.replace(/\?.*/s, '').split('/');
  if (parts.some((part) => part === '' || part === '.' || part === '..')) {
    throw new ApiError('Invalid identifier', 400);
  }
}

/** Adds the values that are given as a query, in their order. */
export function withQuery(path: string, values: Record<string, string | number | undefined>): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    if (value !== undefined) query.append(name, String(value));
  }
  const text = query.toString();
  return text ? `${path}?${text}` : path;
}
