/*
 * Turns typed text into a friend request and reports the outcome inside the dialog. `send` parses
 * the text and either sets a hint or starts the mutation; success shows a toast, closes the dialog
 * and marks the cached notifications and sent requests as stale, while an error stays on the
 * mutation and becomes the failure text. Hint and failure share one message box, in which the
 * failure wins.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { type FormEvent, type ReactNode, useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { postFriendsRequests } from '#core/rest/friends.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { FriendRequestTarget } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { parseFriendQuery } from './friendQuery.ts';

interface AddFriendDialogProps {
  open: boolean;
  onClose: () => void;
  /** Shown below the form. */
  children?: ReactNode;
}

/** Sends a friend request to a phone number or a public handle. */
export function AddFriendDialog({ open, onClose, children }: AddFriendDialogProps) {
  const cache = useQueryClient();
  const [text, setText] = useState('');
  // Advice on what to correct before anything is sent; server errors live on `request` instead.
  const [hint, setHint] = useState<string | null>(null);
  const request = useMutation({
    mutationFn: (target: FriendRequestTarget) => postFriendsRequests(readSessionToken(), target),
    onSuccess: () => {
      showToast('درخواست دوستی با موفقیت ارسال شد.', 'success');
      close();
      void cache.invalidateQueries({ queryKey: ['notifications'] });
      void cache.invalidateQueries({ queryKey: ['sentFriendRequests'] });
    },
  });
  // Falls back to a general text when the translation of the server's message comes back empty.
  const failure =
    request.error && (translateServerMessage(request.error.message) || 'ارسال درخواست دوستی ناموفق بود.');

  // Clears the text, hint and mutation as well, because this component keeps its state while
  // `open` is false and would show them at the next opening.
  function close() {
    setText('');
    setHint(null);
    request.reset();
    onClose();
  }
  const send = () => {
    // The form's submit event and the button both lead here, so this keeps a pending request from
    // being sent twice.
    if (request.isPending) return;
    const target = parseFriendQuery(text);
    // Drops the error of the last attempt first; it would otherwise cover a new hint, since
    // `failure` comes before `hint`.
    request.reset();
    if (!readSessionToken()) setHint('برای ارسال درخواست باید وارد حساب شوی.');
    else if (!target) setHint('شماره تماس یا آیدی کاربر را وارد کن.');
    else {
      setHint(null);
      request.mutate(target);
    }
  };
  const feedback = failure || hint;

  return (
    <AppDialog
      open={open}
      onClose={close}
      dismissible={!request.isPending}
      avatarType={7}
      title="درخواست دوستی"
    >
      <form
        onSubmit={(event: FormEvent) => {
          // Stops the browser from submitting the form itself and loading a page.
          event.preventDefault();
          send();
        }}
      >
        <TextField
          label="شماره تماس یا آیدی"
          placeholder="مثلا 09123456789 یا آیدی کاربر"
          inputMode="numeric"
          enterKeyHint="send"
          autoComplete="off"
          // Groups of digits change places in a field from right to left.
          dir={text ? 'ltr' : 'rtl'}
          fieldClassName="text-right"
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
        {feedback && (
          <p
            role="alert"
            className={joinClasses(
              'mt-3 rounded-2xl px-3.5 py-2.5 text-center text-sm font-bold',
              failure ? 'bg-coral/15 text-[#b3261e]' : 'bg-[#2b86e8]/12 text-[#12508f]',
            )}
          >
            {feedback}
          </p>
        )}
        <div className="mt-4 flex gap-2.5">
          <Button3D text="انصراف" height="42px" disabled={request.isPending} onClick={close} />
          <Button3D
            text="ارسال درخواست دوستی"
            color="green"
            height="42px"
            className="flex-1"
            textClassName="whitespace-nowrap"
            disabled={request.isPending}
            onClick={send}
          />
        </div>
      </form>
      {children}
    </AppDialog>
  );
}
