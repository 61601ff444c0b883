/*
 * Shows a failure inside a dialog: the caller's text, then the line that `messageOf` yields for
 * the error. The state stays with the caller, whose `onRetry` runs on each click of the button.
 */
import { messageOf } from '#core/messages/messageOf.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

interface DialogFailureProps {
  text: string;
  error: Error;
  onRetry: () => void;
}

/** Error message of a dialog's list, with a retry button. */
export function DialogFailure({ text, error, onRetry }: DialogFailureProps) {
  return (
    <div role="alert" className="mb-3 rounded-2xl bg-coral/15 p-4 text-center">
      <p className="font-extrabold text-[#b3261e]">{text}</p>
      <p dir="auto" className="mt-1 mb-3 text-sm">
        {messageOf(error, 'لطفا دوباره تلاش کن.')}
      </p>
      <Button3D text="تلاش دوباره" color="blue" height="40px" className="mx-auto" onClick={onRetry} />
    </div>
  );
}
