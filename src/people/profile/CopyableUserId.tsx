/*
 * Shows a user's handle as a button that copies it and reports the outcome in a toast. The
 * displayed text can differ from the copied one, and long handles are cut off on screen only.
 */
import { copyToClipboard } from '#core/copyToClipboard.ts';
import { showToast } from '#core/messages/toastStore.ts';
import type { UserHandle } from '#rules/records/ids.ts';
import { joinClasses } from '#ui/joinClasses.ts';

interface CopyableUserIdProps {
  /** The public handle. */
  userId: UserHandle;
  className?: string;
  showAtSign?: boolean;
}

export function CopyableUserId({ userId, className, showAtSign = true }: CopyableUserIdProps) {
  const copy = async () => {
    // The result of the copy is awaited, so the success toast appears only after it has worked.
    if (await copyToClipboard(userId)) showToast('کپی شد', 'success');
    else showToast('کپی انجام نشد', 'error');
  };
  return (
    <button
      type="button"
      aria-label={`کپی آیدی کاربری ${userId}`}
      title="کپی آیدی کاربری"
      onClick={copy}
      className={joinClasses('hit-area relative flex min-h-8 max-w-full items-center gap-1.5', className)}
    >
      <span dir="ltr" className="truncate">
        {showAtSign && '@'}
        {userId}
      </span>
      <svg viewBox="0 0 20 20" className="size-4 shrink-0" aria-hidden="true">
        <path
          d="M7 7V4.5A1.5 1.5 0 0 1 8.5 3h7A1.5 1.5 0 0 1 17 4.5v7a1.5 1.5 0 0 1-1.5 1.5H13M4.5 7h7A1.5 1.5 0 0 1 13 8.5v7a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 3 15.5v-7A1.5 1.5 0 0 1 4.5 7z"
          fill="none"
          stroke="currentColor"
          strokeWidth="2.2"
          strokeLinejoin="round"
        />
      </svg>
    </button>
  );
}
