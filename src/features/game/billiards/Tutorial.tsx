/*
 * Shows the rules of billiards in a dialog that starts closed. The owner of the ref opens it
 * through `open`, while closing is handled here.
 */
import { useImperativeHandle, useState } from 'react';
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

const paragraphs = [
  'روی میز در خلاف جهت ضربه بکش و رها کن. هر چه بیشتر بکشی، ضربه محکم‌تر است.',
  'گروه توپ‌های هر بازیکن کنار آواتارش نوشته شده است. اول باید به یکی از توپ‌های گروه خودت بزنی؛ اگر توپ خودت را در پاکت بیندازی، باز هم نوبت توست.',
  'اگر توپ سفید در پاکت بیفتد، به میز برمی‌گردد و نوبت به حریف می‌رسد. توپ ۸ را آخر از همه بینداز؛ اگر زودتر بیفتد، حریف برنده می‌شود.',
];

/** Opened from the match's menu only. */
export function BilliardsTutorial({ ref }: TutorialProps) {
  const [isOpen, setIsOpen] = useState(false);
  // The open state stays inside the component, so the ref's owner gets one method instead of a DOM
  // node and needs no state of its own.
  useImperativeHandle(ref, () => ({ open: () => setIsOpen(true) }));
  return (
    <AppDialog open={isOpen} onClose={() => setIsOpen(false)} title="آموزش بیلیارد">
      <div className="space-y-3 text-justify leading-7">
        {paragraphs.map((text) => (
          <p key={text}>{text}</p>
        ))}
      </div>
    </AppDialog>
  );
}
