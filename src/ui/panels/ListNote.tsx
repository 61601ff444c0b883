/*
 * Shows a centred message where a list would be, optionally with a text and further elements below
 * it. `ListFailure` builds on `ListNote`: it adds the translated error and a button that calls
 * `onRetry`.
 */
import type { ReactNode } from 'react';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

/** A message in place of a list. */
export function ListNote({ title, text, children }: { title: string; text?: string; children?: ReactNode }) {
  return (
    <div className="mx-auto mt-6 max-w-sm rounded-3xl bg-night/75 px-6 py-7 text-center text-white">
      <h2 className="font-display text-xl">{title}</h2>
      {text && <p className="mt-1.5 leading-7 font-medium text-balance text-white/85">{text}</p>}
      {children}
    </div>
  );
}

interface ListFailureProps {
  title: string;
  message: string | undefined;
  onRetry: () => void;
}

export function ListFailure({ title, message, onRetry }: ListFailureProps) {
  // `||` rather than `??` makes an empty translation fall back to the general request to try
  // again, too.
  return (
    <div role="alert">
      <ListNote title={title} text={translateServerMessage(message ?? '') || 'لطفا دوباره تلاش کن.'}>
        <Button3D text="تلاش دوباره" color="blue" height="40px" className="mx-auto mt-4" onClick={onRetry} />
      </ListNote>
    </div>
  );
}
