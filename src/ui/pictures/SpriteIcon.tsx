/*
 * Shows one sprite by placing the whole sheet behind a clipping box of the sprite's size. Position
 * and size of the sheet are percentages of that box, so the same calculation works for a fixed
 * width and for `fill`.
 */
import type { CSSProperties } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type SpriteName, uiSpriteAtlas, uiSpriteSheetSize } from './spriteAtlas.ts';
import { useUiSpriteSheetUrl } from './spriteSheet.ts';

interface SpriteIconProps {
  name: SpriteName;
  /** Width in pixels; the sprite's own width by default. */
  size?: number;
  /** Fills its parent. */
  fill?: boolean;
  alt?: string;
  title?: string;
  className?: string;
  style?: CSSProperties;
  draggable?: boolean;
}

export function SpriteIcon({
  name,
  size,
  fill = false,
  alt = '',
  title,
  className,
  style,
  draggable = false,
}: SpriteIconProps) {
  const sheetUrl = useUiSpriteSheetUrl();
  // For `gem`, at x 404 and 100 wide, the sheet is 504 % as wide as the box and moved left by 404
  // %. At `size` 50 that is 252 and 202 pixels.
  const [x, y, width, height] = uiSpriteAtlas[name];
  const shownWidth = size ?? width;
  // `fill` takes precedence over `size`; otherwise the height follows the sprite's proportions.
  const box = fill
    ? { width: '100%', height: '100%' }
    : { width: shownWidth, height: (height * shownWidth) / width };
  return (
    <span
      className={joinClasses('relative inline-block shrink-0', className)}
      style={{ ...box, ...style }}
      title={title}
      draggable={draggable}
      {...(alt ? { role: 'img', 'aria-label': alt } : { 'aria-hidden': true })}
    >
      <span className="pointer-events-none absolute inset-0 overflow-clip">
        <span
          className="absolute bg-no-repeat"
          style={{
            left: `${(-x / width) * 100}%`,
            top: `${(-y / height) * 100}%`,
            width: `${(uiSpriteSheetSize.width / width) * 100}%`,
            height: `${(uiSpriteSheetSize.height / height) * 100}%`,
            backgroundImage: sheetUrl && `url("${sheetUrl}")`,
            backgroundSize: '100% 100%',
          }}
        />
      </span>
    </span>
  );
}
