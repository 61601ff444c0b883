/*
 * Shows the screen on which staff pick a province and add, rename or delete its cities. The
 * province and the new city's name live in `tab`, which the caller owns, so they outlast this
 * component. Drafts and running actions live in `useCities` and go when it unmounts. The controls
 * only call methods of these two, and the results come back through the next render.
 */
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { CityRow } from './CityRow.tsx';
import { type CitiesState, type LocationsTabState, useCities } from './useLocationsTab.ts';

export function LocationsTab({ tab }: { tab: LocationsTabState }) {
  const cities = useCities(tab);
  // Stands after `useCities`, because hooks must run in every render. Once provinces are held, a
  // reload leaves the screen in place.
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
          onChange={(event) => cities.chooseProvince(event.target.value ? Number(event.target.value) : null)}
        />
        <form
          className="flex items-end gap-2"
          onSubmit={(event) => {
            // Otherwise the browser would submit the form itself and load the page anew.
            event.preventDefault();
            // Reached with the Enter key, since `QuietButton` has the type 'button' and adds by
            // its own click. Browsers submit a form without a submit button only while it has a
            // single text field, so a second one here would stop Enter from working. The check
            // repeats the condition that disables the button.
            if (cities.canAdd) void cities.addCity();
          }}
        >
          <TextField
            size="sm"
            className="min-w-0 flex-1"
            label="Add city"
            placeholder="City name"
            disabled={tab.provinceId === null || cities.isLoading}
            value={tab.newName}
            onChange={(event) => tab.setNewName(event.target.value)}
          />
          <QuietButton disabled={!cities.canAdd} isMain onClick={cities.addCity}>
            Add
          </QuietButton>
        </form>
      </div>
      {cities.error && <ErrorNotice text={cities.error} />}
      <Cities provinceId={tab.provinceId} state={cities} />
    </>
  );
}

function Cities({ provinceId, state }: { provinceId: number | null; state: CitiesState }) {
  // Must come first: without a province the list is empty too, and the next notice would claim
  // that no cities were found.
  if (provinceId === null) return <ListNotice text="Select a province to manage its cities." />;
  // Cities that are already held stay visible while they load again.
  if (state.cities.length === 0) {
    return <ListNotice text={state.isLoading ? 'Loading cities...' : 'No cities found for this province.'} />;
  }
  return (
    <ul className="grid min-h-0 flex-1 auto-rows-min grid-cols-1 gap-1.5 overflow-y-auto overscroll-contain sm:grid-cols-2 lg:grid-cols-3">
      {state.cities.map((city) => (
        <CityRow
          key={city.id}
          city={city}
          draft={state.drafts[city.id]}
          isSaving={state.savingId === city.id}
          isDeleting={state.deletingId === city.id}
          onChange={(name) => state.setDraft(city.id, name)}
          onSave={() => state.renameCity(city.id)}
          onDelete={() => state.deleteCity(city.id)}
        />
      ))}
    </ul>
  );
}
