/*
 * Looks up which phone contacts are players and lets the user send them friend requests. One query
 * yields null, an empty list or the matches, and the section draws a permission request, a note or
 * rows accordingly. A granted permission leads back to a refetch of that query. The friend lists
 * from the props, together with the ids sent to since mounting, decide whether a row shows a
 * status or its button.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { postFriendsRequests } from '#core/rest/friends.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ContactRow } from './ContactRow.tsx';
import { getContactsPlugin } from './contactsPlugin.ts';
import { matchPhoneContacts } from './matchPhoneContacts.ts';

interface ContactsSectionProps {
  /** UUIDs of the user's friends. */
  friends: readonly UserId[];
  /** UUIDs of the players to whom the user has sent a request. */
  outgoing: readonly UserId[];
  /** UUIDs of the players whose request awaits the user's answer. */
  incoming: readonly UserId[];
}

/** The players among the phone's contacts. Only for the Android wrapper. */
export function ContactsSection({ friends, outgoing, incoming }: ContactsSectionProps) {
  const cache = useQueryClient();
  // Part of the query key, so that another account never sees the matches of the previous one.
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  // Receivers whose request has succeeded since mounting. They bridge the time until the refetched
  // `outgoing` contains them; without them the button would come back for a moment.
  const [sentTo, setSentTo] = useState<readonly UserId[]>([]);
  // With a `gcTime` of 0 the contacts leave the cache once the section is gone. A failure waits
  // for the user's retry, and neither focus nor a new connection reads the address book again.
  const contacts = useQuery({
    queryKey: ['friend-contacts', userId],
    queryFn: ({ signal }) => matchPhoneContacts(readSessionToken(), signal),
    gcTime: 0,
    retry: false,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  // The promises are not awaited, so the buttons are free again without waiting for the lists to
  // load.
  const refetchLists = (...keys: string[]) => {
    for (const key of keys) void cache.invalidateQueries({ queryKey: [key] });
  };
  // One mutation serves the whole list. Its `variables` hold the latest receiver, which tells the
  // row that shows the sending text or the error; a new request replaces both.
  const request = useMutation({
    mutationFn: (receiverId: UserId) => postFriendsRequests(readSessionToken(), { receiverId }),
    onSuccess: (_, receiverId) => {
      setSentTo((ids) => [...ids, receiverId]);
      refetchLists('sentFriendRequests', 'notifications');
    },
    // Friends are reloaded too, so that a relation that has changed meanwhile shows its status in
    // place of the button.
    onError: () => refetchLists('friends', 'sentFriendRequests', 'notifications'),
  });

  // The order matters when an id is in several lists: a player in `sentTo` who has since accepted
  // is shown as a friend, not as a sent request. Null makes the row draw its button.
  const statusOf = (id: UserId) => {
    if (friends.includes(id)) return 'دوست شما';
    if (incoming.includes(id)) return 'برای شما درخواست فرستاده';
    return sentTo.includes(id) || outgoing.includes(id) ? 'درخواست ارسال شد' : null;
  };
  const drawContent = () => {
    // Tested first, because a failed refetch keeps the earlier data, such as null from before the
    // permission, beside its error.
    if (contacts.error) {
      return (
        <div role="alert" className="text-center">
          <p className="mb-2.5 text-sm font-bold text-[#b3261e]">
            {translateServerMessage(contacts.error.message) || 'بررسی مخاطبان ناموفق بود.'}
          </p>
          <Button3D
            text="تلاش دوباره"
            color="blue"
            height="36px"
            className="mx-auto"
            disabled={contacts.isFetching}
            onClick={() => void contacts.refetch()}
          />
        </div>
      );
    }
    // After the permission is granted the cached value is still null, so this test has to precede
    // the next one; otherwise the permission request would stay on screen during the refetch.
    if (contacts.isFetching) return <Note text="در حال بررسی مخاطبان…" />;
    // Null means that the contacts may not be read, while an empty array means that they were read
    // and none matched.
    if (!contacts.data) return <PermissionRequest onGranted={() => void contacts.refetch()} />;
    if (contacts.data.length === 0) return <Note text="هیچ‌کدام از مخاطبانت در نوارو پیدا نشدند." />;
    return (
      <ul className="flex flex-col gap-2">
        {contacts.data.map(({ name, user }) => (
          <ContactRow
            key={user.id}
            name={name}
            user={user}
            status={statusOf(user.id)}
            isSending={request.isPending && request.variables === user.id}
            disabled={request.isPending}
            error={request.error && request.variables === user.id ? request.error.message : null}
            onRequest={() => request.mutate(user.id)}
          />
        ))}
      </ul>
    );
  };

  return (
    <section className="mt-5 border-t-2 border-ink/10 pt-3">
      <h3 className="mb-2 font-display text-lg">مخاطبان عضو نوارو</h3>
      {drawContent()}
    </section>
  );
}

const Note = ({ text }: { text: string }) => (
  <p className="py-3 text-center text-sm font-bold text-ink/70">{text}</p>
);

/**
 * Asks for access when pressed. The answer 'granted' calls `onGranted`, whose refetch replaces
 * this component; a refusal adds a hint about the settings.
 */
function PermissionRequest({ onGranted }: { onGranted: () => void }) {
  const permission = useMutation({
    // Without a plugin the result is undefined, which neither calls `onGranted` nor counts as a
    // refusal.
    mutationFn: async () => (await getContactsPlugin()?.requestPermissions())?.contacts,
    onSuccess: (state) => {
      if (state === 'granted') onGranted();
    },
  });
  const { data: state } = permission;
  // The state 'prompt' is left out, so that answer shows no hint.
  const isRefused = permission.isError || state === 'denied' || state === 'prompt-with-rationale';
  return (
    <div className="text-center">
      <p className="mb-3 text-sm leading-6 font-medium text-balance">
        برای پیدا کردن دوستانت، شماره‌های دفترچهٔ مخاطبان با شماره‌های ثبت‌شده در نوارو تطبیق داده می‌شوند.
      </p>
      <Button3D
        text="اجازهٔ دسترسی به مخاطبان"
        color="blue"
        height="38px"
        className="mx-auto"
        disabled={permission.isPending}
        onClick={() => permission.mutate()}
      />
      {isRefused && (
        <p role="status" className="mt-3 text-sm leading-6 font-bold text-balance text-ink/70">
          می‌توانی دسترسی به مخاطبان را در تنظیمات برنامه در اندروید فعال کنی.
        </p>
      )}
    </div>
  );
}
