/*
 * Offers a wide button that starts a bot sign-in through useBotSignIn, which also receives the
 * callback for afterwards. The button is locked and shows dots for as long as the hook reports a
 * pending id.
 */
import type { UserId } from '#rules/records/ids.ts';
import { useBotSignIn } from './useBotSignIn.ts';

interface BotSignInButtonProps {
  botId: UserId;
  onSignedIn: () => void;
}

/** Signs a staff member in as a bot. */
export function BotSignInButton({ botId, onSignedIn }: BotSignInButtonProps) {
  // The button locks on any pending id, not just its own botId, so it cannot start a second
  // sign-in meanwhile.
  const { pendingId, signInAs } = useBotSignIn({ onSignedIn });
  return (
    <button
      type="button"
      disabled={pendingId !== null}
      className="press mt-5 flex min-h-16 w-full items-center gap-3 rounded-2xl border-2 border-amber-300/60 bg-amber-400/15 px-4 py-2 text-start disabled:opacity-60"
      onClick={() => signInAs(botId)}
    >
      <span className="flex-1">
        <span className="block font-extrabold">وارد شدن به اکانت</span>
        <span className="block text-sm text-white/75">با اکانت این ربات وارد برنامه شو.</span>
      </span>
      <span className="rounded-full bg-amber-300 px-3 py-1 text-sm font-extrabold text-ink">
        {pendingId ? '...' : 'ورود'}
      </span>
    </button>
  );
}
