/*
 * Sets up the chat of one room and lays it out either inline or as a bar that opens an overlay.
 * The store and the scroll handling are created here and shared by the list, the composer and the
 * message actions. An effect follows the room for as long as the component is mounted, so messages
 * arrive even while the overlay is closed. A second effect reports opening and closing and moves
 * the focus to the text field.
 */
import { type ReactNode, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import type { RoomVisitor } from '#core/roomChannel.ts';
import { sessionStore } from '#core/session/store.ts';
import { isIos } from '#media/platform.ts';
import { useHasActiveSubscription } from '#people/subscription.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { SubscriptionOffer } from '#shop/subscription/SubscriptionOffer.tsx';
import { useKeyboardInset } from '#ui/fields/keyboardInset.ts';
import { NowPlayingSlot } from '#ui/frame/NowPlayingSlot.tsx';
import { isTimeInFuture } from '#ui/text/dates.ts';
import { keepDraft } from '../messages/keepDraft.ts';
import { createListScroll } from '../messages/listScroll.ts';
import { ChatOverlay } from './ChatOverlay.tsx';
import { BanNotice, Composer, emptyFieldText } from './Composer.tsx';
import { MessageActions } from './MessageActions.tsx';
import { MessageList } from './MessageList.tsx';
import { createRoomChatStore, followRoomChat, loadOlderMessages, type RoomChat } from './roomChat.ts';
import { TalkButton } from './TalkButton.tsx';
import { useTalkButton } from './useTalkButton.ts';
import './roomChat.css';

interface RoomChatPanelProps {
  visitor: RoomVisitor;
  /** "modal": a bar that opens the chat over the whole page. */
  variant?: 'modal' | 'inline';
  /** Called for every new and every changed message. */
  onNewMessage?: (message: RoomChatMessage) => void;
  onOpenChange?: (isOpen: boolean) => void;
  /** Takes the space that the messages leave free above them. */
  freeSpace?: ReactNode;
}

const focusDelayMs = 80;
/** Safari scrolls the page when a field gets the focus during an animation. */
const iosFocusDelayMs = 280;

/** Text and voice chat of a room. */
export function RoomChatPanel(props: RoomChatPanelProps) {
  // The key remounts the chat for another room. Without it the store made on the first render
  // would carry the messages and text of the previous room along.
  return <OpenRoomChat key={props.visitor.roomId} {...props} />;
}

function OpenRoomChat({
  visitor,
  variant = 'modal',
  onNewMessage,
  onOpenChange,
  freeSpace,
}: RoomChatPanelProps) {
  const { roomId, token, userId: currentUserId } = visitor;
  const isInline = variant === 'inline';
  // The initializer form creates the store and ties the draft to it on mount; a plain argument
  // would do so on each render.
  const [store] = useState(() => {
    const created = createRoomChatStore();
    // One slot for all rooms, as nobody is in two at a time.
    keepDraft(created, 'room', `${currentUserId} ${roomId}`, ({ draft, text }) =>
      text ? { draft, text } : null,
    );
    return created;
  });
  // Needs a stable identity: the effect below depends on it, and a new object per render would
  // close the channel and request the history again each time. A changed token does lead to a new
  // subscription, with the same store.
  const chat = useMemo<RoomChat>(() => ({ roomId, token, store }), [roomId, token, store]);
  // May be called freely while scrolling, since `loadOlderMessages` itself returns early when a
  // page is under way, nothing more exists or the window is full.
  const scroll = useMemo(() => createListScroll(() => loadOlderMessages(chat)), [chat]);
  const field = useRef<HTMLInputElement>(null);
  // Evaluated on store changes and renders, so a ban that runs out shows at the next of these.
  const isBanned = useStore(sessionStore, ({ user }) => isTimeInFuture(user?.chatBanUntil));
  const isSubscribed = useHasActiveSubscription();
  const [isOfferShown, setIsOfferShown] = useState(false);
  const [isModalOpen, setIsModalOpen] = useState(false);
  // An inline chat counts as open all the time, whatever the modal state says.
  const isOpen = isInline || isModalOpen;
  const keyboard = useKeyboardInset(isOpen);
  const talk = useTalkButton(roomId, isBanned || !isSubscribed);

  // An effect event sees the latest callback without being a dependency, so a parent that passes a
  // new function on each render causes no new subscription.
  const onMessage = useEffectEvent((message: RoomChatMessage) => onNewMessage?.(message));
  // The function returned by `followRoomChat` serves as the cleanup. `jumpToNewest` runs before
  // the newest page enters the store, so the scroll handling knows of the jump when the list is
  // drawn.
  useEffect(
    () =>
      followRoomChat(chat, { onMessage: (message) => onMessage(message), onNewestPage: scroll.jumpToNewest }),
    [chat, scroll],
  );

  const tellOpen = useEffectEvent((open: boolean) => onOpenChange?.(open));
  useEffect(() => {
    // Also runs on mount, so the parent hears false from a closed modal before anyone has opened
    // it.
    tellOpen(isOpen);
    // In the lobby an on-screen keyboard would hide the seats before anybody wants to write.
    if (!isOpen || (isInline && !matchMedia('(pointer: fine)').matches)) return;
    const focus = setTimeout(() => field.current?.focus(), isIos() ? iosFocusDelayMs : focusDelayMs);
    // Closing within the delay cancels the focus, which would otherwise reach for the field after
    // the chat is gone.
    return () => clearTimeout(focus);
  }, [isOpen, isInline]);

  // Serves the overlay and the composer alike: sending closes the modal. Inline it has no effect,
  // as `isOpen` does not depend on the modal state there.
  const close = useCallback(() => setIsModalOpen(false), []);

  // One set of props for two places, the closed bar and the composer, so both show the same state
  // of talking.
  const talkButton = { talk, isBanned, isSubscribed, onOffer: () => setIsOfferShown(true) };
  // Built once for both variants. The keyboard's height is added below the composer: an inset of
  // 300 gives 0.75rem + 300px, and at 0 the larger of 0.75rem and the app's own bottom inset
  // applies.
  const column = (
    <>
      <NowPlayingSlot className="shrink-0" />
      <MessageList
        chat={chat}
        scroll={scroll}
        currentUserId={currentUserId}
        isBanned={isBanned}
        freeSpace={freeSpace}
      />
      <div
        data-composer
        className="shrink-0"
        style={{
          paddingBottom:
            keyboard > 0 ? `calc(0.75rem + ${keyboard}px)` : 'max(0.75rem, var(--app-pwa-bottom-inset, 0px))',
        }}
      >
        <Composer
          chat={chat}
          currentUserId={currentUserId}
          isBanned={isBanned}
          talkButton={talkButton}
          field={field}
          onSent={close}
        />
      </div>
    </>
  );

  return (
    <>
      {isInline ? (
        <div className="room-chat is-inline" style={{ minHeight: `calc(11rem + ${keyboard}px)` }}>
          {column}
        </div>
      ) : (
        <>
          <div dir="rtl" className="room-chat-bar" inert={isModalOpen}>
            <TalkButton {...talkButton} />
            <button type="button" className="room-chat-opener" onClick={() => setIsModalOpen(true)}>
              {isBanned ? <BanNotice /> : emptyFieldText}
            </button>
          </div>
          <ChatOverlay isOpen={isModalOpen} onClose={close}>
            {column}
          </ChatOverlay>
        </>
      )}
      <MessageActions chat={chat} currentUserId={currentUserId} isBanned={isBanned} />
      <SubscriptionOffer open={isOfferShown} onClose={() => setIsOfferShown(false)} />
    </>
  );
}
