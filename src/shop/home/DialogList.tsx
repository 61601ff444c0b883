import type { ReactNode } from 'react';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { DialogNote } from './DialogNote.tsx';

interface DialogListTexts {
  signedOut: string;
  loading: string;
  failed: string;
  emptyTitle: string;
  emptyText: string;
}

interface DialogListProps {
  texts: DialogListTexts;
  isSignedIn: boolean;
  /** Undefined until the first response. */
  count: number | undefined;
  error: Error | null;
  onRetry: () => void;
  /** The rows; rows of an earlier response stay visible below an error. */
  children: ReactNode;
}

/** Loading, error and empty states, shared by the lists of results and notifications. */
export function DialogList({ texts, isSignedIn, count, error, onRetry, children }: DialogListProps) {
  if (!isSignedIn) return <DialogNote text={texts.signedOut} />;
  return (
    <>
      {error && <DialogFailure text={texts.failed} error={error} onRetry={onRetry} />}
      {!error && count === undefined && <DialogNote text={texts.loading} />}
      {count === 0 && (
        <div className="py-8 text-center">
          <h3 className="font-display text-xl">{texts.emptyTitle}</h3>
          <p className="mt-1 font-medium text-ink/70">{texts.emptyText}</p>
        </div>
      )}
      {count !== undefined && count > 0 && <ul className="flex flex-col gap-2">{children}</ul>}
    </>
  );
}
