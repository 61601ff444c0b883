import { encodeText } from '../encodeText.ts';
import { ApiError } from './apiError.ts';

/** An empty or dotted part would lead the call to another endpoint, with the user's own credentials. */
function encodePart(part: string | number): string {
  const text = String(part);
  if (text === '' || text === '.' || text === '..') throw new ApiError('Invalid identifier', 400);
  return encodeText(text);
}

/** Builds a path from fixed text and ids, which may come from other people: apiPath`/rooms/${roomId}/join`. */
export const apiPath = (fixed: TemplateStringsArray, ...parts: (string | number)[]): string =>
  String.raw({ raw: fixed }, ...parts.map(encodePart));

/** Adds the values that are given as a query, in their order. */
export function withQuery(path: string, values: Record<string, string | number | undefined>): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    if (value !== undefined) query.append(name, String(value));
  }
  const text = query.toString();
  return text ? `${path}?${text}` : path;
}
