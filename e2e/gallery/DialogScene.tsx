/*
 * Stacks dialogs on a page that also has a button and a joystick behind them. A single state
 * decides which are open, and the first dialog stays open beneath either of the upper ones.
 */
import { useState } from 'react';
import { RealtimeJoystick } from '#board-kit/realtime/arena/RealtimeJoystick.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

export function DialogScene() {
  // Null closes everything, `first` opens the lower dialog alone, and the other two values add one
  // upper dialog to it. Two upper dialogs can therefore never be open together. Closing an upper
  // one goes back to `first`, not to null.
  const [open, setOpen] = useState<'first' | 'second' | 'locked' | null>('first');
  // The locked dialog is not dismissible and leaves through its own button, while the `second` one
  // has no button in its content and relies on the dialog's own ways to close.
  return (
    <main className="min-h-dvh bg-[#8fcf7e] p-4">
      <Button3D text="باز کن" onClick={() => setOpen('first')} />
      <RealtimeJoystick label="جویاستیک" className="absolute bottom-4 left-4" onChange={() => {}} />
      <AppDialog open={open !== null} onClose={() => setOpen(null)} title="گزارش کاربر" avatarType={3}>
        <p className="mb-3 text-center font-bold">دلیل گزارش دادن این کاربر را بنویسید.</p>
        <TextField multiline rows={4} placeholder="توضیحات گزارش..." />
        <div className="mt-4 grid grid-cols-2 gap-3">
          <Button3D color="green" text="ثبت گزارش" width="100%" onClick={() => setOpen('second')} />
          <Button3D text="خیر" width="100%" onClick={() => setOpen(null)} />
        </div>
        <Button3D
          color="blueGray"
          height="36px"
          text="بدون راه فرار"
          className="mt-3"
          onClick={() => setOpen('locked')}
        />
      </AppDialog>
      <AppDialog
        open={open === 'locked'}
        onClose={() => setOpen('first')}
        title="بسته"
        layer="upperDialog"
        dismissible={false}
      >
        <Button3D color="green" text="فهمیدم" width="100%" onClick={() => setOpen('first')} />
      </AppDialog>
      <AppDialog
        open={open === 'second'}
        onClose={() => setOpen('first')}
        title="خروج"
        layer="upperDialog"
        avatarType={2}
      >
        <p className="py-4 text-center text-lg font-bold">مطمئنی که می‌خوای بازی رو ترک کنی؟</p>
      </AppDialog>
    </main>
  );
}
