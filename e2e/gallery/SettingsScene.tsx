/*
 * Starts with the settings sheet open; closing it only clears the flag, and the button opens it
 * again.
 */
import { useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { SettingsSheet } from '#ui/settings/SettingsSheet.tsx';

export function SettingsScene() {
  const [open, setOpen] = useState(true);
  return (
    <main className="min-h-dvh bg-[#8fcf7e] p-4">
      <Button3D text="تنظیمات" onClick={() => setOpen(true)} />
      <SettingsSheet open={open} onClose={() => setOpen(false)} />
    </main>
  );
}
