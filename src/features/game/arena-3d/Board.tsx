/*
 * Connects the shared 3D arena board to this game's settings, scenery and clock. Snapshots come in
 * through the shared board, and the end time in them drives the clock in the corner.
 */
import { useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { CornerClock } from '#board-kit/MatchClock.tsx';
import { Arena3DBoard } from '#board-kit/realtime/arena/Arena3DBoard.tsx';
import { OwnCharacter } from '#board-kit/realtime/ownCharacter.ts';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { ArenaPlatform } from './ArenaPlatform.tsx';
import { arena } from './arena.ts';

export function Board(props: BoardProps<RealtimeArenaState>) {
  // The buffer and the character are mutable objects that must outlive renders; the initializer
  // functions make them once for each mounted board.
  const [playback] = useState(() => new SnapshotBuffer());
  const [own] = useState(() => new OwnCharacter());
  // Null until the first snapshot of this game arrives; snapshots with another slug leave it
  // alone.
  const [endsAt, setEndsAt] = useState<number | null>(null);
  const { shadowMapSize, shadows } = getGraphicsProfile(props.quality);
  return (
    <Arena3DBoard
      {...props}
      game={arena}
      playback={playback}
      own={own}
      onSnapshot={({ data, gameSlug }) => gameSlug === 'arena_3d' && setEndsAt(data.endsAt)}
      environment={<ArenaPlatform shadows={shadows} shadowMapSize={shadowMapSize} />}
      overlay={<CornerClock endsAt={endsAt} matchSeconds={gameCatalogue.arena_3d.matchTimeLimitSeconds} />}
    />
  );
}
