/*
 * Draws the form for a friend's invite code, while the hook holds the text, the error, the lock
 * and the request. Typing goes to the hook, and its state comes back as the disabled flags and the
 * message under the field.
 */
import { wrongInviteCodesAllowed } from '#rules/referrals.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { useInviteCodeEntry } from './useInviteCodeEntry.ts';

/** Where a new player enters the code of the friend who invited him. */
export function InviteCodeEntry() {
  // While locked, the countdown takes the place of the error.
  const { code, setCode, error, isLocked, isPending, secondsLeft, submit } = useInviteCodeEntry();
  return (
    <form
      className="rounded-2xl bg-white/70 p-3"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        // Enter in the field arrives here; submit itself ignores the call while locked or pending.
        submit();
      }}
    >
      <TextField
        label="کد دعوت دوستت را وارد کن"
        dir="ltr"
        placeholder={'\u2067مثلاً: aB3xZ\u2069'}
        maxLength={7}
        autoComplete="off"
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        enterKeyHint="done"
        value={code}
        onChange={(event) => setCode(event.target.value)}
        disabled={isLocked || isPending}
        error={isLocked ? `لطفاً ${secondsLeft} ثانیه دیگر صبر کنید` : error}
        hint={`پس از ${wrongInviteCodesAllowed} کد اشتباه، ورود کد موقتاً بسته می‌شود`}
      />
      <Button3D
        text={isPending ? 'لطفا صبر کنید...' : 'ثبت کد دعوت'}
        color="green"
        width="100%"
        height="44px"
        className="mt-2.5"
        disabled={isLocked || isPending}
        onClick={submit}
      />
    </form>
  );
}
