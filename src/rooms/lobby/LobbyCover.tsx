import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { persianGameName } from '#rules/gameLabels.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import './lobby.css';

/** The game's cover in the arch of the background; it fades when the chat's messages reach it. */
export const LobbyCover = ({ game }: Pick<RoomRecord, 'game'>) => (
  <div className="lobby-cover-space">
    <span className="lobby-cover cover-tile">
      <AssetImage
        src={gameCoverUrl(game.slug)}
        alt={persianGameName(game)}
        draggable={false}
        className="size-full object-cover"
      />
    </span>
  </div>
);
