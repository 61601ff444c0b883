/*
 * Shows the preview of the chosen item, or a hint when there is none, and opens the picker that
 * changes the choice. The choice itself belongs to the parent: the picker reports through
 * `onChoose`, and the new `subject` comes back as a prop. Only the open state of the picker is
 * held here.
 */
import { lazy, Suspense, useState } from 'react';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { ListNotice } from '../../lists/ListNotice.tsx';
import { ItemPreviewExport } from './ItemPreviewExport.tsx';
import { PreviewPicker } from './PreviewPicker.tsx';
import { isSkinSubject, type PreviewSubject } from './previewSubjects.ts';

/** Brings the 3D engine with it. */
const CharacterPreviews = lazy(() =>
  import('./CharacterPreviews.tsx').then((module) => ({ default: module.CharacterPreviews })),
);

interface ItemPreviewsProps {
  items: readonly { id: string; name: string }[];
  subject: PreviewSubject | null;
  onChoose: (subject: PreviewSubject) => void;
}

export function ItemPreviews({ items, subject, onChoose }: ItemPreviewsProps) {
  const [isPicking, setPicking] = useState(false);

  const content = () => {
    if (!subject) return <ListNotice text="هنوز نمونه‌ای انتخاب نشده. بعلاوه را بزنید." />;
    // The key remounts the export for another item, so no picture or failure of the previous one
    // is rendered under the new name.
    if (!isSkinSubject(subject)) return <ItemPreviewExport key={subject.id} subject={subject} />;
    // The module with the characters is first requested when a skin is rendered here; the same
    // notice covers that download and the model loading that follows it.
    return (
      <Suspense fallback={<ListNotice text="در حال آماده‌سازی مدل‌ها…" />}>
        <CharacterPreviews subject={subject} />
      </Suspense>
    );
  };

  return (
    <>
      <p className="px-1 text-xs leading-5 font-bold text-ink/70">
        با دکمهٔ بعلاوه یک آیتم شطرنج یا رولت را انتخاب کنید و پیش‌نمایش آن را به صورت PNG بگیرید.
      </p>
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain rounded-xl pb-20">{content()}</div>
      {!isPicking && (
        <FloatingActionButton
          aria-label="انتخاب آیتم پیش‌نمایش"
          iconAlt="افزودن"
          position="right"
          onClick={() => setPicking(true)}
        />
      )}
      <PreviewPicker
        open={isPicking}
        items={items}
        current={subject}
        onChoose={onChoose}
        onClose={() => setPicking(false)}
      />
    </>
  );
}
