import { useState } from 'react';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { BoardProps } from '#runtime/board/boardProps.ts';
import { Arena3DBoard } from '#runtime/realtime/arena/Arena3DBoard.tsx';
import { SnapshotBuffer } from '#runtime/realtime/snapshotBuffer.ts';
import type { RealtimeArenaState } from '#runtime/rules/records/realtime.ts';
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
