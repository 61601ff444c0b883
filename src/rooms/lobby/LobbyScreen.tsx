/*
 * Lays out the lobby of a loaded room: header, seats, action buttons and chat, with the dialogs
 * above them. It owns the state that these parts share. The header sets which dialog is open, the
 * download's state goes to the action buttons, and new chat messages travel from the chat panel
 * through useFloatingMessages to the seats as speech bubbles. The result of a finished match comes
 * from a separate store and shows in its own dialog.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { activeGameStore, clearLastFinishedGame } from '#core/match/activeGameStore.ts';
import { isTool } from '#rules/catalogue.ts';
import { persianGameName } from '#rules/gameLabels.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { RoomChatPanel } from '#social/room/RoomChatPanel.tsx';
import { DeveloperRoomPanel } from '../DeveloperPanels.tsx';
import { isMember } from '../visit/roomVisit.ts';
import { useFloatingMessages } from '../visit/useFloatingMessages.ts';
import { GameItemsDialog } from './items/GameItemsDialog.tsx';
import { LobbyActions } from './LobbyActions.tsx';
import { LobbyCover } from './LobbyCover.tsx';
import { LobbyHeader } from './LobbyHeader.tsx';
import { LobbySeats } from './LobbySeats.tsx';
import type { LobbyPage } from './lobbyPage.ts';
import { RoomInviteDialog } from './RoomInviteDialog.tsx';
import { MatchResultDialog } from './result/MatchResultDialog.tsx';
import { RoomSettingsDialog } from './settings/RoomSettingsDialog.tsx';
import { useGameAssetDownload } from './useGameAssetDownload.ts';

/**
 * The dialogs that the header can open. One value holds the choice, so two of them cannot be open
 * together.
 */
export type LobbyDialog = 'settings' | 'invite' | 'items';

interface LobbyScreenProps {
  page: LobbyPage;
  room: RoomRecord;
}

export function LobbyScreen({ page, room }: LobbyScreenProps) {
  const { slug } = room.game;
  // Called here and not in the action buttons, with the flag that tells whether the game is a
  // tool.
  const download = useGameAssetDownload(slug, isTool(slug));
  // Null means that none of the three is open. The dialogs stay mounted and get only a changed
  // open flag, so state kept inside them, such as the list of invited friends, outlasts closing.
  const [dialog, setDialog] = useState<LobbyDialog | null>(null);
  const closeDialog = () => setDialog(null);
  // The chat panel calls show for a new message and the seats read messages. The panel is rendered
  // only for members and not for tools, so elsewhere this screen adds no bubbles.
  const floating = useFloatingMessages();
  // A result from another room gives null and stays hidden. The selector returns the stored object
  // itself and builds no new one, as a new object on every call would count as a change each time.
  const finished = useStore(activeGameStore, ({ lastFinishedGame }) =>
    lastFinishedGame?.roomId === room.id ? lastFinishedGame : null,
  );

  return (
    <div dir="rtl" className="relative mx-auto flex h-full max-w-[34rem] flex-col">
      <LobbyHeader page={page} room={room} onOpen={setDialog} />
      {/* Scrolls when many players or the keyboard leave little space. */}
      <div className="min-h-0 overflow-x-clip overflow-y-auto [scrollbar-width:none]">
        <LobbySeats page={page} room={room} floatingMessages={floating.messages} />
        <LobbyActions page={page} room={room} download={download} />
      </div>
      {!isTool(slug) && isMember(room, page.userId) && (
        <RoomChatPanel
          variant="inline"
          visitor={page}
          onNewMessage={floating.show}
          freeSpace={<LobbyCover game={room.game} />}
        />
      )}

      <DeveloperRoomPanel roomId={room.id} />
      <RoomSettingsDialog open={dialog === 'settings'} onClose={closeDialog} page={page} room={room} />
      <RoomInviteDialog
        open={dialog === 'invite'}
        onClose={closeDialog}
        players={room.players}
        roomId={room.id}
        gameSlug={slug}
        gameName={persianGameName(room.game)}
      />
      <GameItemsDialog open={dialog === 'items'} onClose={closeDialog} roomSlug={slug} />
      {finished && (
        <MatchResultDialog
          open
          room={room}
          result={finished}
          currentUserId={page.userId}
          onClose={() => clearLastFinishedGame(finished.matchId)}
        />
      )}
    </div>
  );
}
