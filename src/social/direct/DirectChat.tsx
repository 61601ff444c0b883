/*
 * Turns the route into one conversation and lays out its page: header, messages, composer, and the
 * sheets and dialogs above them. The outer component gathers the friend, the session and the
 * support flag; the inner one builds a conversation object from them, whose store the children
 * share. A failed load opens a dialog that offers the way back or another try.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate, useParams, useSearchParams } from 'react-router';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { sessionStore } from '#core/session/store.ts';
import { displayNameOf } from '#people/names.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { useKeyboardInset } from '#ui/fields/keyboardInset.ts';
import { NowPlayingSlot } from '#ui/frame/NowPlayingSlot.tsx';
import { keepDraft } from '../messages/keepDraft.ts';
import { ShareToFriendsSheet } from '../share/ShareToFriendsSheet.tsx';
import { ChatHeader } from './ChatHeader.tsx';
import { Composer } from './Composer.tsx';
import { backPathOf, type Conversation, createConversation } from './conversation.ts';
import { MessageActions } from './MessageActions.tsx';
import { MessageThread } from './MessageThread.tsx';
import { useThread } from './useThread.ts';

/** A conversation with one other user or, for staff, of the support account with a user. */
export function DirectChat() {
  const { friendId } = useParams();
  const [query] = useSearchParams();
  const token = useStore(sessionStore, (session) => session.token);
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  // A conversation needs all three values, so nothing is drawn until they exist.
  if (!friendId || !token || !userId) return null;
  // All four values go into the key below, so a changed token or support flag also starts a fresh
  // page, not just another friend.
  const place = { friendId, token, userId, asSupport: query.get('asSupport') === '1' };
  // A new key, so that nothing typed or loading passes into another conversation.
  return <ConversationPage key={Object.values(place).join()} {...place} />;
}

function ConversationPage(place: Pick<Conversation, 'friendId' | 'asSupport' | 'token' | 'userId'>) {
  const cache = useQueryClient();
  // Built once per mount: the children subscribe to this object's store, and a new object on a
  // later render would lose the draft and the selection. The values in place cannot change during
  // a mount, because they form the key.
  const [conversation] = useState(() => {
    const created = createConversation({ ...place, cache });
    const { asSupport, friendId, userId } = place;
    // The name includes the support flag, so the same user has two: friend 7 gives "7 true" as
    // support and "7 false" otherwise. An empty draft gives null, even if a reply is chosen.
    keepDraft(created.store, `${friendId} ${asSupport}`, userId, ({ draft, edited, reply, unsent }) =>
      draft ? { draft, edited, reply, unsent } : null,
    );
    return created;
  });
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const role = useStore(sessionStore, ({ user }) => user?.role);
  const goBack = () => navigate(backPathOf(query, role));
  const keyboard = useKeyboardInset();

  const { data: thread, error, isPending, refetch } = useThread(conversation);
  // A friend list that is already cached can fill the header while the thread loads. This only
  // reads the cache; it neither fetches nor subscribes.
  const known = cache.getQueryData<FriendRecord[]>(['friends'])?.find(({ id }) => id === place.friendId);
  const friend = thread?.friend ?? known;
  const friendName = friend && displayNameOf(friend);
  // Null keeps the share sheet closed, and its onClose sets this back to null.
  const shared = useStore(conversation.store, (state) => state.shared);

  return (
    <div dir="rtl" className="flex size-full flex-col" style={{ paddingBottom: keyboard }}>
      <ChatHeader friend={friend} onBack={goBack} />
      <NowPlayingSlot className="relative z-10 shrink-0" />
      <MessageThread conversation={conversation} thread={thread} isLoading={isPending} />
      <Composer conversation={conversation} isLoading={isPending} friendName={friendName} />

      <MessageActions conversation={conversation} />
      <ShareToFriendsSheet
        open={shared !== null}
        onClose={() => conversation.store.setState({ shared: null })}
        message={shared ?? ''}
        excludeFriendId={place.friendId}
      />
      <AppDialog open={error !== null} onClose={goBack} avatarType={3} title="خطا">
        <p className="text-center font-bold">بارگذاری گفتگو ناموفق بود.</p>
        <p className="mt-1 text-center">{translateServerMessage(error?.message || 'لطفا دوباره تلاش کن.')}</p>
        <div className="mt-4 flex justify-center gap-3">
          <Button3D text="بازگشت" onClick={goBack} />
          <Button3D text="تلاش دوباره" color="green" onClick={() => void refetch()} />
        </div>
      </AppDialog>
    </div>
  );
}
