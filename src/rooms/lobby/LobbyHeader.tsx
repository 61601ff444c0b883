/*
 * Draws the lobby's top bar: a back button that leaves the room, the room's name, and buttons for
 * friends, game items and settings. The back button acts on the page directly, while the others
 * only report a dialog's name through onOpen and leave it to the parent to show that dialog. The
 * items button depends on the game and on the room's status.
 */
import { findGame } from '#features/game/games.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { backIconUrl } from '#social/pictures.ts';
import { IconButton3D, type IconButton3DProps } from '#ui/buttons/IconButton3D.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import type { LobbyDialog } from './LobbyScreen.tsx';
import { leaveRoom } from './lobbyCommands.ts';
import type { LobbyPage } from './lobbyPage.ts';

const friendsIconUrl = mediaUrl('src/assets/rooms/friends.png');
const gameItemsIconUrl = mediaUrl('src/assets/rooms/items.png');
const settingsIconUrl = mediaUrl('src/assets/rooms/settings.png');

interface LobbyHeaderProps {
  page: LobbyPage;
  room: RoomRecord;
  onOpen: (dialog: LobbyDialog) => void;
}

/**
 * The name's size follows its length: 10 characters still get the large text, 11 get the smaller
 * one, and both are cut after two lines.
 */
export function LobbyHeader({ page, room, onOpen }: LobbyHeaderProps) {
  // Null outside the waiting status, and undefined for an unknown game or one without items; both
  // hide the button.
  const items = room.status === 'waiting' ? findGame(room.game.slug)?.items : null;
  return (
    <header className="flex items-center gap-2 px-3 pt-[calc(env(safe-area-inset-top,0px)+12px)]">
      <HeaderButton icon={backIconUrl} iconAlt="Back" onClick={() => leaveRoom(page)} />
      <PresetText
        as="h1"
        preset="outlinedWhite"
        dir="auto"
        // Between four buttons a small phone has room for one short word in a line.
        className={joinClasses(
          'line-clamp-2 min-w-0 flex-1 px-1 text-center text-balance wrap-anywhere',
          room.name.length > 10 ? 'text-lg leading-6' : 'text-2xl leading-7',
        )}
      >
        {room.name}
      </PresetText>
      <HeaderButton icon={friendsIconUrl} iconAlt="Friends" onClick={() => onOpen('invite')} />
      {items && (
        <HeaderButton icon={gameItemsIconUrl} iconAlt={items.label} onClick={() => onOpen('items')} />
      )}
      <HeaderButton icon={settingsIconUrl} iconAlt="Settings" onClick={() => onOpen('settings')} />
    </header>
  );
}

/**
 * The picked props leave out size and colour, so a caller cannot make one header button differ
 * from its neighbours.
 */
const HeaderButton = (props: Pick<IconButton3DProps, 'icon' | 'iconAlt' | 'onClick'>) => (
  <IconButton3D size={56} color="blue" {...props} />
);
