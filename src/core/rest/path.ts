import { encodeText } from '#rules/encodeText.ts';
import { ApiError } from './apiError.ts';

/** Replaces the `:name` parts of a path such as "/rooms/:roomId/join". */
export function fillPath(template: string, params: Record<string, string | number> = {}): string {
  return template.replace(/:(\w+)/g, (_, name: string) => {
    const value = String(params[name]);
    // An empty or dotted id would change the path and call another endpoint with the user's credentials.
    if (['', '.', '..'].includes(value)) throw new ApiError('Invalid identifier', 400);
    return encodeText(value);
  });
}

export type QueryValues = Record<string, string | number | undefined>;

/** Appends the defined values as a query string, in their order. */
export function withQuery(path: string, values: QueryValues = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    if (value !== undefined) query.append(name, String(value));
  }
  const text = query.toString();
  return text ? `${path}?${text}` : path;
}
