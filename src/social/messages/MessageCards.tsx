/*
 * Draws two kinds of message content as cards: an invitation that links into a room, and a gift
 * with its picture. Both get the fields already parsed from the message and hold no state, so the
 * same fields give the same card.
 */
import { Link } from 'react-router';
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import type { ItemGift, RoomInvite } from '#rules/chatMarkup.ts';
import { findCatalogueItem } from '#rules/items.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { RaisedFace } from '#ui/buttons/RaisedFace.tsx';
import { buttonPalette, raisedStyle } from '#ui/palette.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';

/**
 * The cover appears when a slug or a name is given, and the general word for a game replaces a
 * missing name. The room id is encoded to stay one segment of the path: an id "a/b" would lead to
 * /rooms/a%2Fb.
 */
export function RoomInviteCard({ roomId, gameSlug, gameName }: RoomInvite) {
  return (
    <div className="flex w-52 max-w-full flex-col gap-2">
      {(gameSlug || gameName) && (
        <AssetImage
          src={gameCoverUrl(gameSlug)}
          alt={gameName ?? 'بازی'}
          draggable={false}
          className="aspect-4/3 w-full rounded-xl object-cover"
        />
      )}
      <p className="text-center font-extrabold">
        دعوت به <bdi>{gameName ?? 'بازی'}</bdi>
      </p>
      <Link
        to={`/rooms/${encodeURIComponent(roomId)}`}
        draggable={false}
        className="press raised h-11 w-full"
        style={raisedStyle(buttonPalette.green)}
        onPointerDown={sinkWhilePressed}
        onClick={playClickSound}
      >
        <RaisedFace className="px-3 text-lg">
          <PresetText preset="outlinedWhite">ورود به اتاق</PresetText>
        </RaisedFace>
      </Link>
    </div>
  );
}

/**
 * The caption uses the name carried by the message, so it does not depend on the catalogue; isMine
 * only switches the verb between the sender's and the receiver's view.
 */
export function ItemGiftCard({ itemId, itemName, isMine }: ItemGift & { isMine: boolean }) {
  // An item that the catalogue does not know still needs an object for ItemPicture, so one is made
  // from its id.
  const item = findCatalogueItem(itemId) ?? { id: itemId, gameSlug: '', slot: '' };
  return (
    <div className="flex w-44 max-w-full flex-col items-center gap-2">
      <span className="block aspect-square w-full overflow-hidden rounded-xl bg-white/25">
        <ItemPicture item={item} />
      </span>
      <p className="text-center font-bold">
        آیتم «<bdi>{itemName}</bdi>» {isMine ? 'رو برات ارسال کردم' : 'رو برات ارسال کرده'}
      </p>
    </div>
  );
}
