/*
 * Draws one matched contact as a list item with an avatar, one or two names, and either a status
 * text or a request button. It holds no state: the parent decides the status, the sending state
 * and the error, and hears of a press through the callback.
 */
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { PersonRecord } from '#rules/records/account.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

interface ContactRowProps {
  /** The contact's name in the address book. */
  name: string;
  user: PersonRecord;
  /** Shown in place of the button. */
  status: string | null;
  /**
   * Changes just the button's text; presses are blocked by `disabled`.
   */
  isSending: boolean;
  /**
   * Separate from `isSending`, so that this row can be blocked while the request of another row is
   * running.
   */
  disabled: boolean;
  /**
   * Untranslated message of the failed request; null hides the alert.
   */
  error: string | null;
  onRequest: () => void;
}

export function ContactRow({ name, user, status, isSending, disabled, error, onRequest }: ContactRowProps) {
  // Drawn as a second line when it differs from `name`. A contact without a name in the address
  // book already carries this one as `name`, and would otherwise show it twice.
  const displayName = displayNameOf(user);
  return (
    <li className="rounded-2xl bg-white/70 p-1.5 pe-2.5">
      <div className="flex items-center gap-2">
        <UserAvatar
          size="sm"
          avatarUrl={user.avatarUrl}
          userId={user.id}
          alt={displayName}
          interactive={false}
        />
        <div className="min-w-0 flex-1 text-right">
          <p dir="auto" className="truncate text-right text-sm font-extrabold">
            {name}
          </p>
          {displayName !== name && (
            <p dir="auto" className="truncate text-right text-xs font-medium text-ink/70">
              {displayName}
            </p>
          )}
        </div>
        {status ? (
          <span className="max-w-28 shrink-0 text-center text-xs leading-5 font-bold text-balance text-[#1c6b12]">
            {status}
          </span>
        ) : (
          <Button3D
            text={isSending ? 'در حال ارسال…' : 'ارسال درخواست'}
            color="green"
            height="36px"
            textClassName="text-sm whitespace-nowrap"
            disabled={disabled}
            onClick={onRequest}
          />
        )}
      </div>
      {error && (
        <p role="alert" className="mt-1 text-sm font-bold text-[#b3261e]">
          {translateServerMessage(error)}
        </p>
      )}
    </li>
  );
}
