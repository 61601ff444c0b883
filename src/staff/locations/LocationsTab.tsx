import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { CityRow } from './CityRow.tsx';
import type { LocationsTabState } from './useLocationsTab.ts';

export function LocationsTab({ tab }: { tab: LocationsTabState }) {
  if (tab.isLoading && tab.provinces.length === 0) return <ListNotice text="Loading locations..." />;
  return (
    <>
      <div className="grid shrink-0 grid-cols-1 gap-3 rounded-xl bg-white p-3 sm:grid-cols-2">
        <SelectField
          size="sm"
          label="Province"
          placeholder="Select province"
          options={tab.provinces.map(({ id, name }) => ({ value: String(id), label: name }))}
          value={String(tab.provinceId ?? '')}
          onChange={(event) => tab.setProvinceId(event.target.value ? Number(event.target.value) : null)}
        />
        <form
          className="flex items-end gap-2"
          onSubmit={(event) => {
            event.preventDefault();
            if (tab.canAdd) void tab.addCity();
          }}
        >
          <TextField
            size="sm"
            className="min-w-0 flex-1"
            label="Add city"
            placeholder="City name"
            disabled={tab.provinceId === null || tab.isLoading}
            value={tab.newName}
            onChange={(event) => tab.setNewName(event.target.value)}
          />
          <QuietButton disabled={!tab.canAdd} isMain onClick={tab.addCity}>
            Add
          </QuietButton>
        </form>
      </div>
      {tab.error && <ErrorNotice text={tab.error} />}
      <Cities tab={tab} />
    </>
  );
}

function Cities({ tab }: { tab: LocationsTabState }) {
  if (tab.provinceId === null) return <ListNotice text="Select a province to manage its cities." />;
  if (tab.cities.length === 0) {
    return <ListNotice text={tab.isLoading ? 'Loading cities...' : 'No cities found for this province.'} />;
  }
  return (
    <ul className="grid min-h-0 flex-1 auto-rows-min grid-cols-1 gap-1.5 overflow-y-auto overscroll-contain sm:grid-cols-2 lg:grid-cols-3">
      {tab.cities.map((city) => (
        <CityRow
          key={city.id}
          city={city}
          draft={tab.drafts[city.id]}
          isSaving={tab.savingId === city.id}
          isDeleting={tab.deletingId === city.id}
          onChange={(name) => tab.setDraft(city.id, name)}
          onSave={() => tab.renameCity(city.id)}
          onDelete={() => tab.deleteCity(city.id)}
        />
      ))}
    </ul>
  );
}
