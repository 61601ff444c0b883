/*
 * Puts together the friends tab, the requests tab and the two dialogs that act on them. The query
 * results from `useFriendLists` are filtered here and passed down as plain props, while `tab`,
 * `isAdding` and `removed` decide what is on show. A long press on a friend stores the record in
 * `removed`, which opens the removal dialog, and confirming there calls `removeFriend`.
 */
import { useState } from 'react';
import { useLocation } from 'react-router';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { AddFriendDialog } from './AddFriendDialog.tsx';
import { type ChatListTab, ChatListTabBar } from './ChatListTabBar.tsx';
import { ContactsSection } from './contacts/ContactsSection.tsx';
import { getContactsPlugin } from './contacts/contactsPlugin.ts';
import { FriendRequestsTab } from './FriendRequestsTab.tsx';
import { FriendsList } from './FriendsList.tsx';
import { RemoveFriendDialog } from './RemoveFriendDialog.tsx';
import { SupportButton } from './SupportButton.tsx';
import { useFriendLists } from './useFriendLists.ts';
import { useRemoveFriend } from './useRemoveFriend.ts';
import { useRequestAnswers } from './useRequestAnswers.ts';
import './list.css';

/** Content of the chat list page. Stays mounted while the pager shows another page. */
export function ChatList() {
  // The page stays mounted on other routes, so the floating button and the support button are
  // rendered only while the path is exactly `/chat`.
  const { pathname } = useLocation();
  const isSignedIn = useIsSignedIn();
  // An error screen needs both a failed query and no data: when a refetch fails, the rows loaded
  // earlier stay visible.
  const { friends, notifications, sentRequests, support } = useFriendLists();
  // Also the key of the scroll container, so changing tabs builds a new element and scrolling
  // starts from the top.
  const [tab, setTab] = useState<ChatListTab>('friends');
  const [isAdding, setIsAdding] = useState(false);
  const [removed, setRemoved] = useState<FriendRecord | null>(null);
  const removeFriend = useRemoveFriend();
  const answers = useRequestAnswers();

  // Notifications without a friend request fall out here too, because the optional chaining yields
  // undefined, which is not `pending`. The badge count, the requests tab and the contacts section
  // all use this list.
  const incoming = (notifications.data ?? []).filter(
    ({ friendRequest }) => friendRequest?.status === 'pending',
  );
  const outgoing = (sentRequests.data ?? []).filter(({ request }) => request.status === 'pending');

  return (
    <div className="mx-auto flex h-full max-w-[30rem] flex-col px-4 pt-3">
      <ChatListTabBar activeTab={tab} onChange={setTab} requestsCount={incoming.length} />
      <div key={tab} className="chat-list-scroll">
        {tab === 'friends' ? (
          <FriendsList
            friends={friends.data ?? []}
            isLoading={friends.isLoading}
            isError={friends.isError && !friends.data}
            errorMessage={friends.error?.message}
            onRetry={() => void friends.refetch()}
            onRemoveFriendRequest={setRemoved}
          />
        ) : (
          <FriendRequestsTab
            incomingNotifications={incoming}
            outgoingRequests={outgoing}
            {...answers}
            isLoading={notifications.isLoading || sentRequests.isLoading}
            isError={
              (notifications.isError && !notifications.data) || (sentRequests.isError && !sentRequests.data)
            }
            errorMessage={notifications.error?.message || sentRequests.error?.message}
            onRetry={() => {
              // The tab shows one failure for both queries, so a retry must run both.
              void notifications.refetch();
              void sentRequests.refetch();
            }}
          />
        )}
      </div>
      {pathname === '/chat' && (
        <>
          <FloatingActionButton
            aria-label="ارسال درخواست دوستی"
            disabled={!isSignedIn}
            onClick={() => {
              playClickSound();
              setIsAdding(true);
            }}
          />
          {support.data?.isFriend === false && !friends.isLoading && <SupportButton />}
        </>
      )}
      <AddFriendDialog open={isAdding} onClose={() => setIsAdding(false)}>
        {isSignedIn && getContactsPlugin() && (
          <ContactsSection
            friends={(friends.data ?? []).map(({ id }) => id)}
            outgoing={(sentRequests.data ?? []).map(({ receiver }) => receiver.id)}
            incoming={incoming.map(({ actor }) => actor.id)}
          />
        )}
      </AddFriendDialog>
      <RemoveFriendDialog
        friend={removed}
        onClose={() => setRemoved(null)}
        onConfirm={(friend) => {
          // Closes the dialog at once; `friend` is the argument and remains usable after the state
          // is cleared.
          setRemoved(null);
          removeFriend(friend);
        }}
      />
    </div>
  );
}
