/*
 * Loads the provinces once and the cities whenever the named province resolves to another id;
 * failures are logged and leave the lists as they are.
 */
import { useEffect, useState } from 'react';
import { getLocationsProvinceCities, getLocationsProvinces } from '#core/rest/users.ts';
import type { LocationRecord } from '#rules/records/account.ts';

const logFailure = (error: unknown) => console.warn('[NuVaro] places could not be loaded', error);

/** All provinces, and the cities of the one with this name. */
export function useLocations(provinceName: string) {
  const [provinces, setProvinces] = useState<readonly LocationRecord[]>([]);
  const [cities, setCities] = useState<readonly LocationRecord[]>([]);
  // Undefined until the provinces have loaded, or when no name matches; no cities are requested
  // then.
  const provinceId = provinces.find(({ name }) => name === provinceName)?.id;

  useEffect(() => {
    getLocationsProvinces().then(setProvinces).catch(logFailure);
  }, []);
  useEffect(() => {
    setCities([]);
    if (provinceId === undefined) return;
    // Keeps a slow answer for the previous province from replacing the current one's cities.
    let isCurrent = true;
    getLocationsProvinceCities(provinceId)
      .then((loaded) => {
        if (isCurrent) setCities(loaded);
      })
      .catch(logFailure);
    return () => {
      isCurrent = false;
    };
  }, [provinceId]);
  return { provinces, cities };
}
