/*
 * Lets the user edit their profile in a dialog that closes itself shortly after a successful save.
 * The form shows the session's user overlaid with what has been typed, and sends the result
 * through the session store, which also holds the error. A counter and a timer work together so
 * that only a save with no later change, in a form that is still mounted, may close the dialog.
 */
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFoot } from '#ui/dialogs/DialogFoot.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { FormMessage } from '#ui/text/FormMessage.tsx';
import { OwnPictureSquare } from './OwnPictureSquare.tsx';
import { fillProfileForm, type ProfileForm } from './profileForm.ts';
import { useLocations } from './useLocations.ts';

const genders = [
  { value: 'male', label: 'مرد' },
  { value: 'female', label: 'زن' },
];
const bioMaxLength = 500;
/** Long enough to read that the data were saved. */
const closeAfterMs = 1500;

/**
 * The star is hidden from screen readers, as the fields marked with it are also given `required`.
 */
const requiredLabel = (text: string) => (
  <>
    {text}{' '}
    <span aria-hidden="true" className="text-ember">
      *
    </span>
  </>
);

interface ProfileEditDialogProps {
  open: boolean;
  onClose: () => void;
}

export function ProfileEditDialog({ open, onClose }: ProfileEditDialogProps) {
  return (
    <AppDialog open={open} onClose={onClose} title="ویرایش پروفایل">
      <EditForm onClose={onClose} />
    </AppDialog>
  );
}

/** Mounted anew each time the dialog opens. */
function EditForm({ onClose }: { onClose: () => void }) {
  const user = useStore(sessionStore, (session) => session.user);
  const error = useStore(sessionStore, (session) => session.error);
  // Holds only the fields that were changed. The others keep following the session's user, so one
  // that loads late still fills them.
  const [typed, setTyped] = useState<Partial<ProfileForm>>({});
  const [isSaving, setIsSaving] = useState(false);
  const [status, setStatus] = useState<string | null>(null);
  // A ref, since the timer must survive renders and setting it should not cause one.
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Raised by each change and when the dialog closes: a save that began before then no longer closes it. */
  const changes = useRef(0);
  const form = fillProfileForm(user, typed);
  // Follows the province in the form, not the saved one, so the cities change with the choice.
  const { cities, provinces } = useLocations(form.province);

  // An error left by another form is cleared on mounting. The cleanup covers both stages of a
  // save: raising the count stops one that is still under way from starting the timer, and
  // `clearTimeout` stops a timer that already runs.
  useEffect(() => {
    sessionStore.getState().clearError();
    return () => {
      changes.current += 1;
      clearTimeout(closing.current);
    };
  }, []);

  const change = (fields: Partial<ProfileForm>) => {
    // Whoever goes on typing after saving is not done yet.
    changes.current += 1;
    // Handles a save that has already succeeded; the raised count handles one that has not yet
    // returned.
    clearTimeout(closing.current);
    setStatus(null);
    // Merges into the latest state, so that two changes before a render do not overwrite each
    // other.
    setTyped((earlier) => ({ ...earlier, ...fields }));
  };
  const save = async () => {
    setIsSaving(true);
    setStatus(null);
    // Read before the wait. If it is 3 here and the user types one letter meanwhile, the count is
    // 4 when the save returns: the data are stored, but no success is announced and the dialog
    // stays open.
    const saved = changes.current;
    try {
      // Sends the whole form, unchanged fields included.
      await sessionStore.getState().updateProfile(form);
      if (changes.current === saved) {
        setStatus('اطلاعات با موفقیت به‌روزرسانی شد.');
        closing.current = setTimeout(onClose, closeAfterMs);
      }
    } catch {
      // The session's error is shown below the button.
    }
    // Reached after success and failure alike, so the button can be used again for another try.
    setIsSaving(false);
  };
  // While the list is empty, a chosen city gives a list of just that city; once the list contains
  // it, nothing is added. An empty choice adds no option, which leaves the placeholder to show.
  const optionsOf = (places: readonly { name: string }[], chosen: string) => {
    const names = places.map(({ name }) => name);
    // The saved place is shown until the lists have loaded.
    if (chosen && !names.includes(chosen)) names.unshift(chosen);
    return names.map((name) => ({ value: name, label: name }));
  };

  // Choosing a province empties the city, because `optionsOf` would otherwise keep offering the
  // old city among those of the new province. Messages from the picture square share the success
  // line with the save, so the next change of a field clears them too.
  return (
    <>
      <OwnPictureSquare onStatus={setStatus} />
      <div className="mt-4 grid grid-cols-2 gap-x-2.5 gap-y-3">
        <TextField
          label={requiredLabel('نام و نام خانوادگی')}
          size="sm"
          className="col-span-2"
          placeholder="مثلا آرش کمانگیر یا Arash"
          autoComplete="name"
          required
          value={form.fullName}
          onChange={({ target }) => change({ fullName: target.value })}
        />
        <TextField
          label={requiredLabel('تاریخ تولد (شمسی)')}
          size="sm"
          placeholder="1380/01/01"
          required
          value={form.birthDateShamsi}
          onChange={({ target }) => change({ birthDateShamsi: target.value })}
        />
        <SelectField
          label="جنسیت"
          size="sm"
          options={genders}
          value={form.gender}
          onChange={({ target }) => change({ gender: target.value === 'female' ? 'female' : 'male' })}
        />
        <SelectField
          label={requiredLabel('استان')}
          size="sm"
          placeholder="انتخاب استان"
          required
          options={optionsOf(provinces, form.province)}
          value={form.province}
          onChange={({ target }) => change({ province: target.value, city: '' })}
        />
        <SelectField
          label={requiredLabel('شهر')}
          size="sm"
          placeholder="انتخاب شهر"
          required
          disabled={!form.province}
          options={optionsOf(cities, form.city)}
          value={form.city}
          onChange={({ target }) => change({ city: target.value })}
        />
        <TextField
          multiline
          label="بیوگرافی"
          size="sm"
          className="col-span-2"
          fieldClassName="min-h-16"
          placeholder="چیزی درباره خودت بنویس..."
          maxLength={bioMaxLength}
          value={form.bio}
          onChange={({ target }) => change({ bio: target.value })}
        />
      </div>
      <DialogFoot>
        <div className="flex w-full flex-col items-center gap-2">
          <Button3D
            text={isSaving ? 'در حال ذخیره...' : 'ذخیره تغییرات'}
            color="green"
            width="100%"
            disabled={isSaving}
            onClick={save}
          />
          <FormMessage kind="error" text={error && translateServerMessage(error)} />
          <FormMessage kind="success" text={status} />
        </div>
      </DialogFoot>
    </>
  );
}
