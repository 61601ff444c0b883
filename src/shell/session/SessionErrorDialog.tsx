/*
 * Shows the session error held in the shared store and offers a page reload as the way out. The
 * store's retry time feeds a countdown, and the button and the closing of the dialog stay locked
 * until it ends.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { getAuthErrorDialogText } from '#core/credentials/classifyAuthError.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { Layer } from '#ui/layers.ts';
import { useSecondsUntil } from '../gates/useSecondsUntil.ts';
import { sessionErrorStore } from './sessionErrors.ts';

export function SessionErrorDialog({ layer }: { layer: Layer }) {
  const { isOpen, kind, message, retryAt } = useStore(sessionErrorStore);
  const [isReloading, setIsReloading] = useState(false);
  const secondsLeft = useSecondsUntil(retryAt);
  // A retry time of 0 gives 0 seconds and unlocks at once; one 10 seconds ahead shows 10 on the
  // button and counts down.
  const canRetry = secondsLeft === 0 && !isReloading;
  const { title, body } = getAuthErrorDialogText(kind, message);

  const retry = () => {
    if (!canRetry) return;
    // Stays set until the page is replaced, so a second tap cannot start another reload.
    setIsReloading(true);
    location.reload();
  };

  const waitText = secondsLeft > 0 ? `تلاش مجدد (${secondsLeft})` : 'تلاش مجدد';
  return (
    <AppDialog
      open={isOpen}
      onClose={retry}
      avatarType={3}
      title={title}
      layer={layer}
      dismissible={canRetry}
      closeOnBackdropClick={false}
    >
      <p className="mb-5 text-center leading-7 font-bold whitespace-pre-line">{body}</p>
      <Button3D
        text={isReloading ? 'در حال تلاش...' : waitText}
        color="blue"
        width="100%"
        disabled={!canRetry}
        onClick={retry}
      />
    </AppDialog>
  );
}
