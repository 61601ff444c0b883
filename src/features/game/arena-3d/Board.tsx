import { useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { Arena3DBoard } from '#board-kit/realtime/arena/Arena3DBoard.tsx';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { ArenaPlatform } from './ArenaPlatform.tsx';
import { arena } from './arena.ts';

export function Board(props: BoardProps<RealtimeArenaState>) {
  const [playback] = useState(() => new SnapshotBuffer());
  const { shadowMapSize, shadows } = getGraphicsProfile(props.quality);
  return (
    <Arena3DBoard
      {...props}
      game={arena}
      playback={playback}
      environment={<ArenaPlatform shadows={shadows} shadowMapSize={shadowMapSize} />}
    />
  );
}
