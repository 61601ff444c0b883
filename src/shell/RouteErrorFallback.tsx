/*
 * Replaces a page that failed to render, either with a dialog offering reload or a way back to the
 * games, or with a bare background while a missing script is being fetched by a reload.
 */
import { useEffect, useState } from 'react';
import { useNavigate, useRouteError } from 'react-router';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { MissingScript, reloadForScript } from '#ui/missingScript.ts';
import { hideSplash } from './start/splash.ts';

export function RouteErrorFallback() {
  const error = useRouteError();
  const navigate = useNavigate();
  // Set from the error on the first render, so a missing script doesn't flash the dialog before
  // the effect has run.
  const [isReloading, setIsReloading] = useState(() => error instanceof MissingScript);

  useEffect(() => {
    hideSplash();
    // The promise's result becomes the new state: false opens the dialog, so the user isn't left
    // on an empty background when no reload follows.
    if (error instanceof MissingScript) void reloadForScript().then(setIsReloading);
    console.error('[RouteErrorFallback] unhandled render error', error);
  }, [error]);

  return (
    <div className="min-h-[calc(100*var(--dvh))] bg-[#0b0f1a]">
      <AppDialog
        open={!isReloading}
        onClose={() => {}}
        dismissible={false}
        avatarType={3}
        title="مشکلی پیش آمد"
        layer="question"
      >
        <p className="mb-5 text-center leading-7 font-bold">
          مشکلی در نمایش این صفحه پیش آمد. لطفاً صفحه را رفرش کنید یا به صفحه بازی‌ها برگردید.
        </p>
        <div className="grid grid-cols-2 gap-3">
          <Button3D text="رفرش" color="blue" width="100%" onClick={() => location.reload()} />
          <Button3D
            text="بازی‌ها"
            color="black"
            width="100%"
            onClick={() => navigate('/games', { replace: true })}
          />
        </div>
      </AppDialog>
    </div>
  );
}
