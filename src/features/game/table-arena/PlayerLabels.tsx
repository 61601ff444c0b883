/*
 * Renders one label for each given player and registers its element in the shared labels map under
 * the player's id. Labels start invisible in the top left corner; whoever reads the map has to
 * position and reveal them. Shooting is passed up through onShoot with the id of the label's
 * player.
 */
import type { RefObject } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaPlayer } from '#rules/table-arena/state.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { LivesRow } from './LivesRow.tsx';

interface PlayerLabelsProps {
  /** All but the viewer. */
  players: readonly TableArenaPlayer[];
  startingLives: number;
  nameByPlayerId: ReadonlyMap<UserId, string>;
  canShoot: boolean;
  onShoot: (playerId: UserId) => void;
  isBlurred: boolean;
  /** By player id; the projector places them. */
  labels: RefObject<Map<string, HTMLElement>>;
}

/** Names and lives over the players' heads, with a button while the viewer may shoot. */
export function PlayerLabels(props: PlayerLabelsProps) {
  const { canShoot, isBlurred, labels, nameByPlayerId, onShoot, players, startingLives } = props;
  return players.map(({ id, isAlive, lives, userId }) => {
    // An empty name also falls back to the user id.
    const name = nameByPlayerId.get(id) || userId;
    // Only a living player gets the button, and only such a label takes touches; the others let
    // them through to the table.
    const isTarget = canShoot && isAlive;
    return (
      <div
        key={id}
        ref={(element) => {
          // The returned cleanup removes the entry when the element goes away, so the map keeps no
          // detached elements.
          if (element) labels.current.set(id, element);
          return () => void labels.current.delete(id);
        }}
        className={`invisible absolute top-0 left-0 flex w-max max-w-36 flex-col items-center gap-1 rounded-2xl border border-[#ffca7a40] bg-[#0b0906b3] px-2.5 py-1 text-white will-change-transform ${
          isTarget ? 'pointer-events-auto z-1' : 'pointer-events-none'
        } ${isBlurred ? 'backdrop-blur-sm' : ''} ${isAlive ? '' : 'opacity-60 grayscale'}`}
      >
        <span dir="auto" className="max-w-full truncate text-xs font-bold">
          {name}
        </span>
        <LivesRow lives={lives} startingLives={startingLives} />
        {isTarget && (
          <Button3D
            text="شلیک"
            color="red"
            height="30px"
            aria-label={`شلیک به ${name}`}
            onClick={() => onShoot(id)}
          />
        )}
      </div>
    );
  });
}
