/*
 * Steers a slow player on the colour floor: each new stage sets a time before which he stands
 * still, and from then on every call heads for the nearest tile of the target colour.
 */
import type { Random } from '#rules/random.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { colorFloorTileCenter } from '#rules/sharedCharacter.ts';
import type { LivePlayer } from '../playLive.ts';

const leastReactionMs = 600;
const mostReactionMs = 1800;

/** Runs to the nearest tile of the announced colour once he has found it. */
export function colorFloorBeginner(random: Random): LivePlayer {
  // Kept between calls, so each player needs a function of his own.
  let stage = 0;
  let reactsAt = 0;
  return (world, userId, now) => {
    const { data, gameSlug } = world.snapshot();
    const pose = gameSlug === 'color_floor' ? data.players.find(({ id }) => id === userId) : undefined;
    if (gameSlug !== 'color_floor' || !pose || data.round.phase !== 'move') return null;
    if (data.round.stage !== stage) {
      stage = data.round.stage;
      // Drawn once per stage: a random 0.5 gives 600 + 0.5 * 1200 = 1200 ms.
      reactsAt = now + leastReactionMs + random() * (mostReactionMs - leastReactionMs);
    }
    return now < reactsAt ? null : runTo(pose, data.round);
  };
}

function runTo({ x, z }: ArenaPlayerPose, { target, tiles }: { target: string; tiles: string[] }) {
  const [nearest] = tiles
    .flatMap((color, tile) => (color === target ? [colorFloorTileCenter(tile)] : []))
    .map((centre) => ({ x: centre.x - x, z: centre.z - z, distance: Math.hypot(centre.x - x, centre.z - z) }))
    .sort((a, b) => a.distance - b.distance);
  // Slower near the goal, which he would otherwise pass between two ticks.
  const scale = nearest ? 1 / Math.max(1.5, nearest.distance) : 0;
  // At distance 3 the direction has length 1; at 0.75 it is 0.75 / 1.5 = 0.5. Without a matching
  // tile he stands still.
  return { moveX: (nearest?.x ?? 0) * scale, moveZ: (nearest?.z ?? 0) * scale };
}
