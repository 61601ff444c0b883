import { Button3D } from '#ui/buttons/Button3D.tsx';

interface SaveButtonsProps {
  isSaving: boolean;
  onSave: () => void;
  onCancel: () => void;
}

/** The last row of an edit dialog. */
export function SaveButtons({ isSaving, onSave, onCancel }: SaveButtonsProps) {
  const look = { height: '40px', className: 'flex-1', disabled: isSaving };
  return (
    <div className="flex gap-2">
      <Button3D {...look} text={isSaving ? 'در حال ذخیره...' : 'ذخیره'} color="green" onClick={onSave} />
      <Button3D {...look} text="انصراف" onClick={onCancel} />
    </div>
  );
}
