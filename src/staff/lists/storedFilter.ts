import { useEffect, useState } from 'react';

/** The stored filter over its defaults; the defaults alone if nothing usable is stored. */
export function readStoredFilter<Filter extends object>(key: string, defaults: Filter): Filter {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(key) || 'null');
    return stored && typeof stored === 'object' ? { ...defaults, ...stored } : defaults;
  } catch {
    return defaults;
  }
}

export function writeStoredFilter(key: string, filter: object) {
  try {
    localStorage.setItem(key, JSON.stringify(filter));
  } catch {
    // Without storage the filter lasts as long as the page.
  }
}

/** A filter that outlives the page. */
export function useStoredFilter<Filter extends object>(key: string, defaults: Filter) {
  const [filter, setFilter] = useState(() => readStoredFilter(key, defaults));
  useEffect(() => writeStoredFilter(key, filter), [key, filter]);
  return [filter, setFilter] as const;
}
