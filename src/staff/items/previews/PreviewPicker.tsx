/*
 * Lists all exportable subjects in a dialog, as a grid of picture buttons. A click passes the
 * whole subject to the parent and closes the dialog; nothing is stored here, and the mark on the
 * current entry follows from the `current` prop.
 */
import { itemImages } from '#cosmetics/itemImages.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { listPreviewSubjects, type PreviewSubject } from './previewSubjects.ts';

interface PreviewPickerProps {
  open: boolean;
  /**
   * Supplies names only: an entry whose id matches a chess item replaces its built-in name, and
   * other entries add nothing to the list.
   */
  items: readonly { id: string; name: string }[];
  /**
   * Compared by `id`, not by reference, because the subjects are built anew at each render. Null
   * marks none.
   */
  current: PreviewSubject | null;
  onChoose: (subject: PreviewSubject) => void;
  onClose: () => void;
}

export function PreviewPicker({ open, items, current, onChoose, onClose }: PreviewPickerProps) {
  return (
    <AppDialog open={open} onClose={onClose} avatarType={5} layer="upperDialog" title="انتخاب آیتم پیش‌نمایش">
      <ul className="grid grid-cols-2 gap-2">
        {listPreviewSubjects(items).map((subject) => {
          // An id without an image gives undefined, and the tile then shows a word in place of the
          // picture.
          const picture = itemImages[subject.id];
          return (
            <li key={subject.id} className="min-w-0">
              <button
                type="button"
                aria-pressed={subject.id === current?.id}
                className={joinClasses(
                  'flex w-full flex-col items-center gap-0.5 rounded-2xl bg-white/70 p-2 active:bg-white',
                  subject.id === current?.id && 'ring-3 ring-[#2b86e8]',
                )}
                onClick={() => {
                  playClickSound();
                  // The choice is reported before closing, so the parent has the new subject when
                  // the dialog goes away.
                  onChoose(subject);
                  onClose();
                }}
              >
                <span className="grid size-20 place-items-center text-xs font-bold text-ink/70">
                  {picture ? (
                    <AssetImage src={picture} draggable={false} className="size-full object-contain" />
                  ) : (
                    'نمونه'
                  )}
                </span>
                <span className="w-full truncate text-sm font-bold">{subject.name}</span>
                <span dir="ltr" className="w-full truncate text-[10px] text-ink/70">
                  {subject.fileName}
                </span>
              </button>
            </li>
          );
        })}
      </ul>
    </AppDialog>
  );
}
