import { encodeText } from '../encodeText.ts';
import { ApiError } from './apiError.ts';

/** Puts values in the place of the names: "/rooms/:roomId/join". */
export function fillPath(template: string, params: Record<string, string | number> = {}): string {
  return template.replace(/:(\w+)/g, (_, name: string) => {
    const value = String(params[name]);
    // An empty or dotted id would lead the call to another endpoint, with the user's own credentials.
    if (['', '.', '..'].includes(value)) throw new ApiError('Invalid identifier', 400);
    return encodeText(value);
  });
}

export type QueryValues = Record<string, string | number | undefined>;

/** Adds the values that are given as a query, in their order. */
export function withQuery(path: string, values: QueryValues = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    if (value !== undefined) query.append(name, String(value));
  }
  const text = query.toString();
  return text ? `${path}?${text}` : path;
}
