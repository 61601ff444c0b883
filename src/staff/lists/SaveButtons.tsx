/*
 * Draws the save and cancel buttons of an edit form, side by side at equal width. Both take the
 * same look, so whatever disables saving disables cancelling too.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { ButtonColor } from '#ui/palette.ts';

interface SaveButtonsProps {
  isSaving: boolean;
  saveText?: string;
  /** Also while something else runs. */
  disabled?: boolean;
  cancelColor?: ButtonColor;
  onSave: () => void;
  onCancel: () => void;
}

/** The last row of an edit dialog. */
export function SaveButtons({
  isSaving,
  saveText = 'ذخیره',
  disabled = isSaving,
  cancelColor,
  onSave,
  onCancel,
}: SaveButtonsProps) {
  // A `disabled` that is passed in replaces the default, so it has to include `isSaving` if the
  // buttons should stay locked during a save.
  const look = { height: '40px', className: 'flex-1', disabled };
  return (
    <div className="flex gap-2">
      <Button3D {...look} text={isSaving ? 'در حال ذخیره...' : saveText} color="green" onClick={onSave} />
      <Button3D {...look} text="انصراف" color={cancelColor} onClick={onCancel} />
    </div>
  );
}
