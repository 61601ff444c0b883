/*
 * Connects the color floor game to the shared 3D arena board. Snapshots enter through
 * `onSnapshot`, which folds each one into a single `view`. That view decides whether the user may
 * move and whom the camera watches, and it feeds both the 3D scene and the panel. Until the first
 * snapshot arrives the view is null, so the user cannot move and the panel counts every player as
 * a survivor.
 */
import { useEffect, useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { Arena3DBoard } from '#board-kit/realtime/arena/Arena3DBoard.tsx';
import { OwnCharacter } from '#board-kit/realtime/ownCharacter.ts';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { ColorFloorHud } from './ColorFloorHud.tsx';
import { floor } from './floor.ts';
import { type ColorFloorView, canMoveOn, nextFloorView, outcomeOf, watchedPlayer } from './floorView.ts';
import { ColorFloorScene } from './scene/ColorFloorScene.tsx';
import { colorFloorTileSounds } from './tileSounds.ts';

export function Board(props: BoardProps<RealtimeArenaState>) {
  const { currentUserId, paused, quality, state } = props;
  const [playback] = useState(() => new SnapshotBuffer());
  const [own] = useState(() => new OwnCharacter());
  const [view, setView] = useState<ColorFloorView | null>(null);
  useEffect(() => void preloadGameAudioUrls(colorFloorTileSounds), []);
  const { shadowMapSize, shadows } = getGraphicsProfile(quality);
  return (
    <Arena3DBoard
      {...props}
      game={floor}
      playback={playback}
      own={own}
      canMove={canMoveOn(view)}
      watchedId={watchedPlayer(view)}
      onSnapshot={(snapshot) => {
        if (snapshot.gameSlug !== 'color_floor') return;
        // Read outside the updater, because React may run an updater later or twice. The panel and
        // the scene measure elapsed time from this value.
        const receivedAt = performance.now();
        // `nextFloorView` returns the same object when nothing shown has changed, and React then
        // has no new state to render.
        setView((last) => nextFloorView(last, snapshot.data, currentUserId, receivedAt));
      }}
      environment={
        <ColorFloorScene
          round={view?.round ?? null}
          receivedAt={view?.receivedAt ?? 0}
          paused={paused || state.status === 'finished'}
          shadows={shadows}
          shadowMapSize={shadowMapSize}
        />
      }
      overlay={
        <ColorFloorHud
          round={view?.round ?? null}
          receivedAt={view?.receivedAt ?? 0}
          survivors={view?.survivors ?? state.players.length}
          eliminated={typeof view?.eliminatedAt === 'number'}
          outcome={outcomeOf(state, currentUserId)}
        />
      }
    />
  );
}
