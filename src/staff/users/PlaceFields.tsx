/*
 * Offers a province and a city that depends on it. The account holds names while the city request
 * needs an id, so the chosen province is looked up by name first.
 */
import { useQuery } from '@tanstack/react-query';
import { getLocationsProvinceCities } from '#core/rest/users.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';

interface PlaceFieldsProps {
  province: string;
  city: string;
  provinces: readonly LocationRecord[];
  /**
   * `province` is absent when only the city changes. A new province comes with an empty city,
   * since the old city belongs to the previous province.
   */
  onChange: (change: { province?: string; city: string }) => void;
}

const namesOf = (places: readonly LocationRecord[]) =>
  places.map(({ name }) => ({ value: name, label: name }));

/** Province and city of an account. */
export function PlaceFields({ province, city, provinces, onChange }: PlaceFieldsProps) {
  // Undefined for an empty or unknown name, which keeps the city query off.
  const provinceId = provinces.find(({ name }) => name === province)?.id;
  const cities = useQuery({
    queryKey: ['location-cities', provinceId],
    // The 0 only satisfies the type, as `enabled` holds the query back until there is an id.
    queryFn: () => getLocationsProvinceCities(provinceId ?? 0),
    enabled: provinceId !== undefined,
  });
  return (
    <div className="grid grid-cols-2 gap-2">
      <SelectField
        size="sm"
        label="استان"
        placeholder="انتخاب استان"
        options={namesOf(provinces)}
        value={province}
        onChange={(event) => onChange({ province: event.target.value, city: '' })}
      />
      <SelectField
        size="sm"
        label="شهر"
        placeholder="انتخاب شهر"
        options={namesOf(cities.data ?? [])}
        value={city}
        disabled={!province}
        onChange={(event) => onChange({ city: event.target.value })}
      />
    </div>
  );
}
