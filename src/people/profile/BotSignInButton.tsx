import { useMutation } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { sessionStore } from '#core/session/store.ts';

interface BotSignInButtonProps {
  /** UUID. */
  botId: string;
  onSignedIn: () => void;
}

/** Signs a staff member in as a bot. */
export function BotSignInButton({ botId, onSignedIn }: BotSignInButtonProps) {
  const navigate = useNavigate();
  const signIn = useMutation({
    mutationFn: () => sessionStore.getState().impersonateBot(botId),
    onSuccess: () => {
      showToast('وارد اکانت ربات شدید', 'success');
      onSignedIn();
      navigate('/', { replace: true });
    },
    onError: (error) => showFailure(error, 'ورود به اکانت ربات ناموفق بود'),
  });
  return (
    <button
      type="button"
      disabled={signIn.isPending}
      className="press mt-5 flex min-h-16 w-full items-center gap-3 rounded-2xl border-2 border-amber-300/60 bg-amber-400/15 px-4 py-2 text-start disabled:opacity-60"
      onClick={() => {
        if (confirm('آیا مطمئن هستید که می‌خواهید وارد اکانت این ربات شوید؟')) signIn.mutate();
      }}
    >
      <span className="flex-1">
        <span className="block font-extrabold">وارد شدن به اکانت</span>
        <span className="block text-sm text-white/75">با اکانت این ربات وارد برنامه شو.</span>
      </span>
      <span className="rounded-full bg-amber-300 px-3 py-1 text-sm font-extrabold text-ink">
        {signIn.isPending ? '...' : 'ورود'}
      </span>
    </button>
  );
}
