/*
 * Shows a bottom sheet with a phone number form, open from the start and opened again by the
 * button behind it. The form sends nothing, and the tall empty block at its end lengthens the
 * content.
 */
import { useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

export function SheetScene() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <main className="min-h-dvh bg-[#8fcf7e] p-4">
      <Button3D text="باز کن" onClick={() => setIsOpen(true)} />
      <BottomSheet isOpen={isOpen} onClose={() => setIsOpen(false)} title="ورود">
        <TextField tone="dark" label="شماره موبایل" placeholder="09..." dir="ltr" />
        <Button3D color="green" text="ارسال کد" width="100%" className="mt-4" />
        <div className="h-96" />
      </BottomSheet>
    </main>
  );
}
