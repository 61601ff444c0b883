import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import {
  deleteAdminLocationsCity,
  getAdminLocationsProvinceCities,
  getAdminLocationsProvinces,
  patchAdminLocationsCity,
  postAdminLocationsCities,
} from '#core/rest/staff/adminServer.ts';
import type { LocationRecord } from '#rules/records/account.ts';

const leastNameLength = 2;

/** Typed names by city; only of cities whose field was changed. */
type NameDrafts = Partial<Record<number, string>>;

/** State of the locations tab. Provinces are kept while other tabs are shown; cities and unsaved names are not. */
export function useLocationsTab(token: string, isCurrent: boolean) {
  const [provinces, setProvinces] = useState<LocationRecord[]>([]);
  const [provinceId, setProvinceId] = useState<number | null>(null);
  const [cities, setCities] = useState<LocationRecord[]>([]);
  const [drafts, setDrafts] = useState<NameDrafts>({});
  const [newName, setNewName] = useState('');
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [savingId, setSavingId] = useState<number | null>(null);
  const [deletingId, setDeletingId] = useState<number | null>(null);

  useEffect(() => {
    if (!isCurrent) return;
    let isOpen = true;
    setLoading(true);
    setError(null);
    getAdminLocationsProvinces(token)
      .then((loaded) => isOpen && setProvinces(loaded))
      .catch((failure) => isOpen && setError(messageOf(failure, 'Failed to load provinces')))
      .finally(() => isOpen && setLoading(false));
    return () => {
      isOpen = false;
    };
  }, [isCurrent, token]);

  useEffect(() => {
    if (!isCurrent || provinceId === null) return;
    let isOpen = true;
    setLoading(true);
    setError(null);
    getAdminLocationsProvinceCities(token, provinceId)
      .then((loaded) => isOpen && setCities(loaded))
      .catch((failure) => isOpen && setError(messageOf(failure, 'Failed to load cities')))
      .finally(() => isOpen && setLoading(false));
    return () => {
      isOpen = false;
      setCities([]);
      setDrafts({});
    };
  }, [isCurrent, provinceId, token]);

  const dropDraft = (cityId: number) => setDrafts(({ [cityId]: _, ...others }) => others);

  const addCity = async () => {
    const name = newName.trim();
    if (provinceId === null) return;
    if (name.length < leastNameLength) return setError('City name is too short');
    setError(null);
    setLoading(true);
    try {
      const city = await postAdminLocationsCities(token, { provinceId, name });
      setCities((held) => [...held, city].sort((one, other) => one.name.localeCompare(other.name)));
      setNewName('');
    } catch (failure) {
      setError(messageOf(failure, 'Failed to create city'));
    }
    setLoading(false);
  };

  const renameCity = async (cityId: number) => {
    const name = (drafts[cityId] ?? '').trim();
    if (name.length < leastNameLength) return setError('City name is invalid');
    setSavingId(cityId);
    setError(null);
    try {
      const city = await patchAdminLocationsCity(token, cityId, { name });
      setCities((held) => held.map((row) => (row.id === cityId ? city : row)));
      dropDraft(cityId);
    } catch (failure) {
      setError(messageOf(failure, 'Failed to update city'));
    }
    setSavingId(null);
  };

  const deleteCity = async (cityId: number) => {
    if (!confirm('Are you sure you want to delete this city?')) return;
    setDeletingId(cityId);
    setError(null);
    try {
      await deleteAdminLocationsCity(token, cityId);
      setCities((held) => held.filter(({ id }) => id !== cityId));
      dropDraft(cityId);
    } catch (failure) {
      setError(messageOf(failure, 'Failed to delete city'));
    }
    setDeletingId(null);
  };

  return {
    provinces,
    provinceId,
    setProvinceId,
    cities,
    drafts,
    setDraft: (cityId: number, name: string) => setDrafts((held) => ({ ...held, [cityId]: name })),
    newName,
    setNewName,
    canAdd: provinceId !== null && !isLoading && newName.trim().length >= leastNameLength,
    isLoading,
    error,
    savingId,
    deletingId,
    addCity,
    renameCity,
    deleteCity,
  };
}

export type LocationsTabState = ReturnType<typeof useLocationsTab>;
