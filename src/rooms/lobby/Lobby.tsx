/*
 * Chooses what a visitor to a room sees: nothing while the room is unavailable, otherwise the
 * lobby, the subscription dialog, a loading text or the not-found dialog, laid over one
 * background. The choice rests on three values in the page's store, and the same page object is
 * handed to the children, so that they work on that store too. The dialog about blocked players is
 * driven by entry instead and can open over any of them.
 */
import { useStore } from 'zustand';
import type { RoomVisitor } from '#core/roomChannel.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { BlockedPlayerDialog } from '../BlockedPlayerDialog.tsx';
import { useRoomAudio } from '../visit/useRoomAudio.ts';
import { useRoomVoice } from '../visit/useRoomVoice.ts';
import { LobbyScreen } from './LobbyScreen.tsx';
import { goToRoomList } from './lobbyPage.ts';
import { RoomNotFound } from './RoomNotFound.tsx';
import { SubscriptionNeeded } from './SubscriptionNeeded.tsx';
import { useLobby } from './useLobby.ts';

const lobbyBackgroundUrl = mediaUrl('src/assets/rooms/lobby-background.webp');

export function Lobby(visitor: RoomVisitor) {
  const { page, entry, isRoomUnavailable } = useLobby(visitor);
  const room = useStore(page.store, (lobby) => lobby.room);
  const isLoading = useStore(page.store, (lobby) => lobby.isLoading);
  const isSubscriptionNeeded = useStore(page.store, (lobby) => lobby.isSubscriptionNeeded);
  useRoomAudio(room?.game.slug);
  // Voice gets the room only once entry is allowed; null is passed until then, even if the store
  // already holds a room.
  useRoomVoice(entry.isAllowed && !isRoomUnavailable ? room : null);
  // Must stay below the hooks, because React needs the same hooks in the same order on every
  // render.
  if (isRoomUnavailable) return null;

  return (
    // In the picture's main colour, as a busy phone may draw the page before its picture.
    <div className="relative size-full overflow-clip bg-[#283878] text-white">
      <AssetImage
        src={lobbyBackgroundUrl}
        draggable={false}
        className="absolute inset-0 size-full object-cover"
      />
      {room && <LobbyScreen page={page} room={room} />}
      {isSubscriptionNeeded && <SubscriptionNeeded page={page} />}
      {!room && isLoading && (
        <p dir="ltr" className="relative grid h-full place-items-center font-display text-2xl">
          Loading lobby...
        </p>
      )}
      {!room && !isLoading && <RoomNotFound page={page} />}
      <BlockedPlayerDialog
        open={entry.isAsked}
        closeOnBackdropClick={false}
        onRefuse={() => goToRoomList(page)}
        onEnter={entry.open}
      />
    </div>
  );
}
