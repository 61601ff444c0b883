import { useFrame } from '@react-three/fiber';
import { type ReactNode, useMemo, useRef } from 'react';
import { type GraphicsQuality, getGraphicsProfile } from '#core/settings/graphics.ts';
import type { GroundMove } from '#rules/arenaMotion.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose, CharacterPlayer } from '#rules/records/realtime.ts';
import { frameOrder } from '../../frameOrder.ts';
import { useBoardReadyProbe } from '../../loading/useBoardReadyProbe.ts';
import type { OwnMovement } from '../ownCharacter.ts';
import { SmoothCharacters } from '../smoothCharacters.ts';
import type { SnapshotBuffer } from '../snapshotBuffer.ts';
import { ArenaAvatar } from './ArenaAvatar.tsx';
import { ArenaFollowCamera, type ArenaOrbit } from './ArenaFollowCamera.tsx';
import type { ArenaGame } from './arenaGame.ts';

export interface ArenaSceneProps {
  game: ArenaGame;
  players: CharacterPlayer[];
  nameByPlayerId: ReadonlyMap<UserId, string>;
  currentUserId: UserId | null;
  /** UUID of the player whom the camera follows. */
  followId: UserId | undefined;
  orbit: ArenaOrbit;
  playback: SnapshotBuffer;
  own: OwnMovement;
  /** The user's stick in world directions; undefined while he cannot play. */
  readLocalMove: () => GroundMove | undefined;
  reportLocalPose: (pose: ArenaPlayerPose) => void;
  quality: GraphicsQuality;
  hasFootsteps: boolean;
  labelHost: HTMLElement;
  environment: ReactNode;
}

/** The characters and the camera in their surroundings. */
export function ArenaScene(props: ArenaSceneProps) {
  const { game, players, currentUserId, followId, playback, quality, orbit } = props;
  // Every message about the match brings a new list of the same players, which must not restart the prediction.
  const ids = players.map(({ id }) => id).join(' ');
  const spawns = useMemo(
    () => ids.split(' ').map((id: UserId, place, { length }) => ({ id, ...game.spawn(place, length) })),
    [ids, game],
  );
  const poses = useRef<ArenaPlayerPose[]>(spawns);
  const smooth = useRef<SmoothCharacters>(null);
  smooth.current ??= new SmoothCharacters();
  const report = useBoardReadyProbe();
  const ownSpawn = spawns.find(({ id }) => id === currentUserId);

  useFrame((_, seconds) => {
    const now = performance.now();
    const remote = smooth.current?.step(playback, now) ?? poses.current;
    // After a reconnection everybody stands where he was until the server tells.
    if (ownSpawn && playback.latestSnapshot()) {
      // He would run on alone, and jump back when the line is there again.
      const move = playback.isSilent(now) ? undefined : props.readLocalMove();
      const { isPredicted, pose } = props.own.step(playback, remote, ownSpawn, move, seconds, now);
      if (isPredicted) props.reportLocalPose(pose);
      poses.current = [...remote.filter(({ id }) => id !== pose.id), pose];
    } else {
      poses.current = remote;
    }
    report(quality);
  }, frameOrder.scene);

  const { shadows } = getGraphicsProfile(quality);
  return (
    <>
      {props.environment}
      {players.map((player, place) => {
        const spawn = spawns[place];
        return (
          spawn && (
            <ArenaAvatar
              key={player.id}
              game={game}
              spawn={spawn}
              poses={poses}
              playback={playback}
              skinItemId={player.skinItemId}
              color={game.colorOf(player, place)}
              name={
                player.id === currentUserId ? null : (props.nameByPlayerId.get(player.id) ?? player.userId)
              }
              labelHost={props.labelHost}
              followId={followId}
              hasFootsteps={props.hasFootsteps}
              hasShadows={shadows}
            />
          )
        );
      })}
      <ArenaFollowCamera followId={followId} poses={poses} orbit={orbit} camera={game.camera} />
    </>
  );
}
