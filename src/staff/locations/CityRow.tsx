/*
 * Draws one city as a name field with a save and a delete button. It keeps no state: typed text
 * goes to the parent and comes back as `draft`, and the parent also says which action is running.
 * Either action locks the field and both buttons.
 */
import type { LocationRecord } from '#rules/records/account.ts';
import { TextField } from '#ui/fields/TextField.tsx';
import { IconAction } from '../lists/IconAction.tsx';

const icons = {
  save: 'M5 12.5l4.5 4.5L19 7.5',
  delete: 'M4 7h16M9 7V4h6v3M6.5 7l1 13h9l1-13',
};

interface CityRowProps {
  city: LocationRecord;
  /** Missing while the name is not being changed. */
  draft: string | undefined;
  isSaving: boolean;
  isDeleting: boolean;
  onChange: (name: string) => void;
  onSave: () => void;
  onDelete: () => void;
}

/**
 * An emptied field stays empty, because only a missing draft falls back to the city's name.
 */
export function CityRow({ city, draft, isSaving, isDeleting, onChange, onSave, onDelete }: CityRowProps) {
  const isBusy = isSaving || isDeleting;
  // Outer spaces are no change: for 'Yazd', the draft ' Yazd ' keeps the save button off. An empty
  // draft turns it on, and `renameCity` then refuses the name.
  const isChanged = draft !== undefined && draft.trim() !== city.name;
  return (
    <li className="flex items-center gap-1.5 rounded-xl bg-white p-1.5">
      <TextField
        size="sm"
        className="min-w-0 flex-1"
        aria-label="City name"
        disabled={isBusy}
        value={draft ?? city.name}
        onChange={(event) => onChange(event.target.value)}
      />
      <IconAction
        title="Save"
        icon={icons.save}
        isRunning={isSaving}
        disabled={!isChanged || isBusy}
        className="text-[#23701a]"
        onClick={onSave}
      />
      <IconAction
        title="Delete"
        icon={icons.delete}
        isRunning={isDeleting}
        disabled={isBusy}
        className="text-[#be123c]"
        onClick={onDelete}
      />
    </li>
  );
}
