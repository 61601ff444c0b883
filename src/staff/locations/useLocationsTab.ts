/*
 * Loads the provinces and the cities of the chosen one, and carries out the changes to cities.
 * `useLocationsTab` holds what must outlast the screen, and its result is passed to `useCities`,
 * which holds the rest. An action checks its input, marks itself as running, sends the request and
 * puts the outcome into the held list without loading it again. A failure becomes the error text
 * and leaves the list and the typed names as they were.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import {
  deleteAdminLocationsCity,
  getAdminLocationsProvinceCities,
  getAdminLocationsProvinces,
  patchAdminLocationsCity,
  postAdminLocationsCities,
} from '#core/rest/staff/adminLocations.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import { useStaffData } from '../lists/useStaffData.ts';

/**
 * Compared with the trimmed name, so ' a ' is too short.
 */
const leastNameLength = 2;

/** Typed names by city; only of cities whose field was changed. */
type NameDrafts = Partial<Record<number, string>>;

/**
 * One shared array, so that the lists keep the same identity between renders while there are no
 * data.
 */
const noPlaces: LocationRecord[] = [];

/** What the panel keeps while other tabs are shown. */
export function useLocationsTab(isCurrent: boolean) {
  const provinces = useStaffData({
    queryKey: ['admin-provinces'],
    load: getAdminLocationsProvinces,
    fallbackError: 'Failed to load provinces',
    isCurrent,
  });
  const [provinceId, setProvinceId] = useState<number | null>(null);
  const [newName, setNewName] = useState('');
  return {
    provinces: provinces.data ?? noPlaces,
    isLoading: provinces.isLoading,
    error: provinces.error,
    provinceId,
    setProvinceId,
    newName,
    setNewName,
  };
}

export type LocationsTabState = ReturnType<typeof useLocationsTab>;

/** The chosen province's cities and their unsaved names, which last as long as the tab is shown. */
export function useCities(tab: LocationsTabState) {
  const { provinceId, newName, setNewName } = tab;
  // The province is part of the key, so choosing another one loads its own list and never shows
  // the cities of the one before.
  const cities = useStaffData({
    queryKey: ['admin-cities', provinceId],
    // The 0 only satisfies the type, because nothing is loaded while `provinceId` is null.
    load: (token) => getAdminLocationsProvinceCities(token, provinceId ?? 0),
    fallbackError: 'Failed to load cities',
    isCurrent: provinceId !== null,
  });
  const [drafts, setDrafts] = useState<NameDrafts>({});
  const [actionError, setActionError] = useState<string | null>(null);
  const [isAdding, setAdding] = useState(false);
  const [savingId, setSavingId] = useState<number | null>(null);
  const [deletingId, setDeletingId] = useState<number | null>(null);
  // A running addition counts as loading, which turns `canAdd` off and keeps a second press from
  // sending the same city twice.
  const isLoading = tab.isLoading || cities.isLoading || isAdding;

  // Removes the entry rather than emptying it: a missing draft shows the saved name, while ''
  // would show an empty field.
  const dropDraft = (cityId: number) => setDrafts(({ [cityId]: _, ...others }) => others);

  const addCity = async () => {
    const name = newName.trim();
    if (provinceId === null) return;
    if (name.length < leastNameLength) return setActionError('City name is too short');
    setActionError(null);
    setAdding(true);
    try {
      const city = await postAdminLocationsCities(readSessionToken(), { provinceId, name });
      // The spread makes a new array, so the sort does not reorder the cached one. With 'Ahvaz'
      // and 'Yazd' held, 'Karaj' lands between them.
      cities.setData((held = []) => [...held, city].sort((one, other) => one.name.localeCompare(other.name)));
      // Cleared only after success, so that a refused name can be corrected and sent again.
      setNewName('');
    } catch (failure) {
      setActionError(messageOf(failure, 'Failed to create city'));
    }
    setAdding(false);
  };

  const renameCity = async (cityId: number) => {
    // A city without a draft gives '' here and is stopped by the length check.
    const name = (drafts[cityId] ?? '').trim();
    if (name.length < leastNameLength) return setActionError('City name is invalid');
    setSavingId(cityId);
    setActionError(null);
    try {
      const city = await patchAdminLocationsCity(readSessionToken(), cityId, { name });
      // The renamed city keeps its place, even if its new name would sort elsewhere.
      cities.setData((held) => held?.map((row) => (row.id === cityId ? city : row)));
      // From here on the field shows the name that the server returned.
      dropDraft(cityId);
    } catch (failure) {
      setActionError(messageOf(failure, 'Failed to update city'));
    }
    setSavingId(null);
  };

  const deleteCity = async (cityId: number) => {
    if (!confirm('Are you sure you want to delete this city?')) return;
    setDeletingId(cityId);
    setActionError(null);
    try {
      await deleteAdminLocationsCity(readSessionToken(), cityId);
      cities.setData((held) => held?.filter(({ id }) => id !== cityId));
      dropDraft(cityId);
    } catch (failure) {
      setActionError(messageOf(failure, 'Failed to delete city'));
    }
    setDeletingId(null);
  };

  // `error` puts the failure of the last action before a failed load of the cities, and that
  // before a failed load of the provinces.
  return {
    // Drafts and the action's error belong to the province that is left, so they are cleared with
    // the change; otherwise an old error would stand above the new cities.
    chooseProvince: (id: number | null) => {
      tab.setProvinceId(id);
      setDrafts({});
      setActionError(null);
    },
    cities: cities.data ?? noPlaces,
    drafts,
    setDraft: (cityId: number, name: string) => setDrafts((held) => ({ ...held, [cityId]: name })),
    canAdd: provinceId !== null && !isLoading && newName.trim().length >= leastNameLength,
    isLoading,
    error: actionError ?? cities.error ?? tab.error,
    savingId,
    deletingId,
    addCity,
    renameCity,
    deleteCity,
  };
}

export type CitiesState = ReturnType<typeof useCities>;
