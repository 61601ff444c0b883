/*
 * Lets staff edit the name, status and VIP flags of one game, and lists how the game is scored.
 * The form owns a draft and passes it up on save; the outer component checks it, reduces it to the
 * changed fields and sends those through onSave. RecordDialog supplies the shown record and the
 * saving state. The dialog closes by itself once the save is reported as successful or when
 * nothing has changed.
 */
import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import type { AdminGamePatch, AdminGameRecord } from '#rules/records/staffContent.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { RecordDialog, type Save } from '../lists/RecordDialog.tsx';
import { SaveButtons } from '../lists/SaveButtons.tsx';
import { describeGameScoring } from './gameScoring.ts';
import {
  type GameSettingsDraft,
  gameSettingsDraft,
  gameSettingsPatch,
  gameStatusLabels,
} from './gameSettingsDraft.ts';

interface GameSettingsDialogProps {
  /** Null while the dialog is closed. */
  game: AdminGameRecord | null;
  /** Tells whether the game was saved. */
  onSave: (gameId: string, patch: AdminGamePatch) => Promise<boolean>;
  onClose: () => void;
}

export function GameSettingsDialog({ game, onSave, onClose }: GameSettingsDialogProps) {
  // Takes the record that the form was showing, since the patch is the difference between the
  // draft and that record.
  const saveGameSettings = (edited: AdminGameRecord, draft: GameSettingsDraft, save: Save) => {
    // Checked before the patch is built, because a blank name would count as a change and be sent
    // as an empty string.
    if (!draft.name.trim()) return showToast('نام بازی نمی‌تواند خالی باشد');
    const patch = gameSettingsPatch(draft, edited);
    // With no differences there is nothing to send, so the dialog just closes and no success
    // message appears.
    if (Object.keys(patch).length === 0) return onClose();
    void save(async () => {
      // onSave answers false when the save failed. The dialog then stays open with the draft, so
      // the typed values are not lost.
      if (await onSave(edited.id, patch)) onClose();
    });
  };

  return (
    <RecordDialog item={game} title={({ name }) => `تنظیمات ${name}`} onClose={onClose}>
      {(shown, { isSaving, save }) => (
        <GameSettingsForm
          game={shown}
          isSaving={isSaving}
          onSave={(draft) => saveGameSettings(shown, draft, save)}
          onCancel={onClose}
        />
      )}
    </RecordDialog>
  );
}

/**
 * Follows the key order of gameStatusLabels, so reordering that object reorders the menu.
 */
const statusOptions = Object.entries(gameStatusLabels).map(([value, label]) => ({ value, label }));
/**
 * A select carries text only, so the boolean flags travel as "yes" and "no" and are turned back in
 * flagField.
 */
const flagOptions = [
  { value: 'yes', label: 'فعال' },
  { value: 'no', label: 'غیرفعال' },
];

interface GameSettingsFormProps {
  game: AdminGameRecord;
  isSaving: boolean;
  onSave: (draft: GameSettingsDraft) => void;
  onCancel: () => void;
}

/** Mounted at each opening, with a new draft. */
function GameSettingsForm({ game, isSaving, onSave, onCancel }: GameSettingsFormProps) {
  // The initializer runs once per mount. A later change of the game prop does not touch the draft,
  // which is why each opening needs a fresh mount.
  const [draft, setDraft] = useState(() => gameSettingsDraft(game));
  // Merges into the latest held draft, so changes made in quick succession do not overwrite each
  // other.
  const change = (part: Partial<GameSettingsDraft>) => setDraft((held) => ({ ...held, ...part }));
  // One builder for both flags: the flag name reads the draft and is also the computed key of the
  // change, so { vip: true } or { superVip: true } comes out.
  const flagField = (flag: 'vip' | 'superVip', label: string) => (
    <SelectField
      size="sm"
      label={label}
      disabled={isSaving}
      options={flagOptions}
      value={draft[flag] ? 'yes' : 'no'}
      onChange={(event) => change({ [flag]: event.target.value === 'yes' })}
    />
  );

  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-end gap-3">
        <AssetImage
          src={gameCoverUrl(game.slug)}
          draggable={false}
          className="size-20 shrink-0 rounded-2xl bg-white/60 object-cover"
        />
        <TextField
          size="sm"
          dir="auto"
          label="نام"
          className="min-w-0 flex-1"
          disabled={isSaving}
          value={draft.name}
          onChange={(event) => change({ name: event.target.value })}
        />
      </div>
      <SelectField
        size="sm"
        label="وضعیت"
        disabled={isSaving}
        options={statusOptions}
        value={draft.status}
        onChange={(event) => {
          // The event gives a plain string. The comparisons narrow it to the status type without a
          // cast, so a new status must be added here as well, or choosing it does nothing.
          const status = event.target.value;
          if (status === 'active' || status === 'inactive' || status === 'coming_soon') change({ status });
        }}
      />
      <div className="grid grid-cols-2 gap-2">
        {flagField('vip', 'VIP')}
        {flagField('superVip', 'Super VIP')}
      </div>
      <section className="rounded-2xl bg-white/70 p-3">
        <h3 className="mb-1.5 text-sm font-extrabold">معماری امتیازدهی</h3>
        <ul className="flex flex-col gap-1.5 text-xs leading-5 text-ink/75">
          {describeGameScoring(game.slug).map(({ label, value }) => (
            <li key={label}>
              <b className="text-ink">{label}: </b>
              {value}
            </li>
          ))}
        </ul>
      </section>
      <SaveButtons isSaving={isSaving} onSave={() => onSave(draft)} onCancel={onCancel} />
    </div>
  );
}
