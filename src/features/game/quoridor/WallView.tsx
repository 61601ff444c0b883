import type { CSSProperties } from 'react';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';
import { type QuoridorWallJoins, wallRect } from './geometry.ts';
import './walls.css';

const pictures = {
  horizontal: {
    body: gameMediaUrl('src/features/game/quoridor/download/images/wall_horizontal_center.png'),
    start: gameMediaUrl('src/features/game/quoridor/download/images/wall_horizontal_left.png'),
    end: gameMediaUrl('src/features/game/quoridor/download/images/wall_horizontal_right.png'),
  },
  vertical: {
    body: gameMediaUrl('src/features/game/quoridor/download/images/wall_vertical_center.png'),
    start: gameMediaUrl('src/features/game/quoridor/download/images/wall_vertical_top.png'),
    end: gameMediaUrl('src/features/game/quoridor/download/images/wall_vertical_bottom.png'),
  },
};

interface WallPictureProps {
  orientation: QuoridorWall['orientation'];
  /**
   * Another wall continues this one at its left or upper end (`joinStart`), or at the right or lower one (`joinEnd`).
   */
  joinStart?: boolean;
  joinEnd?: boolean;
}

/** A body of any length between two caps. */
function WallPicture({ orientation, joinStart = false, joinEnd = false }: WallPictureProps) {
  const { body, start, end } = pictures[orientation];
  const endCap = !joinEnd && <AssetCanvasImage assetKey={end} className="quoridor-wall-cap" />;
  return (
    <>
      {/* Horizontal walls pass over the foot of a vertical one, and under the rest of it. */}
      {orientation === 'vertical' && <span className="quoridor-wall-part is-foot">{endCap}</span>}
      <span
        className="quoridor-wall-part"
        data-join-start={joinStart || undefined}
        data-join-end={joinEnd || undefined}
      >
        <span className="quoridor-wall-body">
          <AssetCanvasImage assetKey={body} className="size-full" />
        </span>
        {!joinStart && <AssetCanvasImage assetKey={start} className="quoridor-wall-cap is-start" />}
        {orientation === 'horizontal' && endCap}
      </span>
    </>
  );
}

interface QuoridorWallIconProps {
  orientation: QuoridorWall['orientation'];
  className?: string;
  style?: CSSProperties;
}

/** A single wall that fills its box. */
export const QuoridorWallIcon = ({ orientation, className, style }: QuoridorWallIconProps) => (
  <span
    className={joinClasses('quoridor-wall-picture', className)}
    style={style}
    data-orientation={orientation}
  >
    <WallPicture orientation={orientation} />
  </span>
);

interface QuoridorWallViewProps extends Partial<QuoridorWallJoins> {
  /** In display coordinates. */
  wall: QuoridorWall;
  /** Animates the wall into its place when it is first rendered. */
  appearing?: boolean;
  /** For the preview of a dragged wall: whether it may be placed here. */
  previewTone?: 'legal' | 'illegal';
}

export function QuoridorWallView({ wall, appearing = false, previewTone, ...joins }: QuoridorWallViewProps) {
  const { left, top, width, height } = wallRect(wall);
  const isHorizontal = wall.orientation === 'horizontal';
  return (
    <div
      className={joinClasses(
        'quoridor-wall quoridor-wall-picture',
        appearing && `quoridor-wall-appear-${wall.orientation}`,
        previewTone && `quoridor-wall-preview quoridor-wall-preview--${previewTone}`,
      )}
      style={{ left: `${left}%`, top: `${top}%`, width: `${width}%`, height: `${height}%` }}
      data-orientation={wall.orientation}
    >
      <WallPicture
        orientation={wall.orientation}
        joinStart={isHorizontal ? joins.joinLeft : joins.joinTop}
        joinEnd={isHorizontal ? joins.joinRight : joins.joinBottom}
      />
    </div>
  );
}
