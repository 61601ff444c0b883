/*
 * Lays out a board game in layers: the backdrop, the stage with the board and, if given, a row of
 * controls. Its state reaches the stylesheet through data attributes and a custom property.
 */
import type { ComponentProps, CSSProperties, ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { boardGameBackdropUrl } from './gameMedia.ts';
import { useAssetArtworkUrl } from './useAssetArtworkUrl.ts';
import './boardGame.css';

interface BoardGameFrameProps extends ComponentProps<'div'> {
  matchStarted: boolean;
  /** A row under the board. */
  controls?: ReactNode;
}

/** Square area for a board game, with the forest clearing as its background. */
export function BoardGameFrame({
  matchStarted,
  controls,
  children,
  className,
  style,
  ...rest
}: BoardGameFrameProps) {
  const backdrop = useAssetArtworkUrl(boardGameBackdropUrl);
  // The picture comes after `style`, so a caller cannot replace it there. Without a URL the
  // property is left out.
  const frameStyle: CSSProperties & Record<'--board-game-image', string | undefined> = {
    ...style,
    '--board-game-image': backdrop ? `url("${backdrop}")` : undefined,
  };
  // `rest` comes first, so the frame's own class, style and data attributes win over it.
  return (
    <div
      {...rest}
      className={joinClasses('board-game-scene', className)}
      style={frameStyle}
      data-match-started={matchStarted}
      data-board-controls={controls ? '' : undefined}
    >
      <div className="board-game-backdrop" aria-hidden />
      <div className="board-game-play-area">
        <div className="board-game-stage">{children}</div>
      </div>
      {controls && <div className="board-game-controls">{controls}</div>}
    </div>
  );
}
