/*
 * Puts the whole disco together and decides where each player dances and where his name hangs.
 * Players are ordered by seat, and their index in that order, not the seat's number, gives the
 * place. One dance clock is stepped here with the music's time and handed to all dancers. The
 * number of dancers settles the rest: whether there is a podium, how large the names are and
 * whether they alternate in height.
 */
import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import type { DiscoPartyPlayer } from '#rules/records/discoParty.ts';
import type { UserId } from '#rules/records/ids.ts';
import { DiscoCamera } from './DiscoCamera.tsx';
import { DiscoDancer } from './DiscoDancer.tsx';
import { DiscoLights } from './DiscoLights.tsx';
import { DiscoRoom } from './DiscoRoom.tsx';
import { DiscoScanBeams } from './DiscoScanBeams.tsx';
import { DanceClock } from './danceClock.ts';
import { getDiscoSeatPosition, hasBackRow, podium } from './dancerPlaces.ts';
import { readDiscoMusicTime } from './music.ts';

/** With more dancers the names of neighbours are at different heights. */
const mostNamesInLine = 7;
const lineHeight = 0.24;
/** Over the head, or below the feet where others would hide their faces behind it. */
const headLabelHeight = 1.88;
const footLabelHeight = -0.12;

interface DiscoPartySceneProps {
  players: readonly DiscoPartyPlayer[];
  currentUserId: UserId | null;
  nameByPlayerId: ReadonlyMap<UserId, string>;
  profile: GraphicsProfile;
  labelHost: HTMLElement;
}

export function DiscoPartyScene(props: DiscoPartySceneProps) {
  const { players, currentUserId, nameByPlayerId, profile, labelHost } = props;
  // The initialiser runs once, so the clock survives renders; a new one would set the dance back
  // to 0.
  const [clock] = useState(() => new DanceClock());
  useFrame((_, seconds) => clock.step(seconds, readDiscoMusicTime()), frameOrder.scene);

  // Sorts a copy, as sorting changes the array and the players belong to the caller. Seats 0, 3
  // and 7 become places 0, 1 and 2, without gaps.
  const dancers = [...players].sort((a, b) => a.seatIndex - b.seatIndex);
  const ownPlace = dancers.findIndex(({ id }) => id === currentUserId);
  // A viewer who does not dance is not found, and the camera gets the middle, 0.
  const ownX = ownPlace < 0 ? 0 : getDiscoSeatPosition(ownPlace, dancers.length).x;
  const hasTwoRows = hasBackRow(dancers.length);
  const isCrowded = dancers.length > mostNamesInLine;
  const labelClass = `${hasTwoRows ? 'max-w-20 px-1.5 text-[10px]' : 'max-w-32 px-2 text-[11px]'}`;
  const nameClass = `bg-[#a3127fb3] text-white ${profile.backdropBlur ? 'backdrop-blur-sm' : ''}`;
  return (
    <>
      <color attach="background" args={['#070312']} />
      <fog attach="fog" args={['#070312', 9, 20]} />
      <DiscoRoom />
      <DiscoLights profile={profile} hasPodium={hasTwoRows} />
      {profile.scanBeams && <DiscoScanBeams />}
      <DiscoCamera dancerCount={dancers.length} ownX={ownX} />
      {dancers.map(({ colorIndex, id, userId }, index) => {
        const place = getDiscoSeatPosition(index, dancers.length);
        const isBehind = place.z < 0;
        // Only the front row of two has its names at the feet; a single row keeps them over the
        // heads.
        const isBelow = hasTwoRows && !isBehind;
        // With 8 dancers, 6 stand in front, and those with an odd index have their names at -0.36
        // instead of -0.12.
        const lines = isCrowded && isBelow ? index % 2 : 0;
        return (
          <DiscoDancer
            key={id}
            colorIndex={colorIndex}
            position={[place.x, isBehind ? podium.height : 0, place.z]}
            clock={clock}
            shadows={profile.shadows}
            name={nameByPlayerId.get(id)?.trim() || userId}
            labelHeight={isBelow ? footLabelHeight - lines * lineHeight : headLabelHeight}
            labelClass={`${labelClass} ${id === currentUserId ? 'bg-white text-[#3a0830]' : nameClass}`}
            isOwn={id === currentUserId}
            labelHost={labelHost}
          />
        );
      })}
    </>
  );
}
