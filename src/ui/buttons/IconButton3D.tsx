/*
 * Draws a square raised button with a picture. The same look and face serve two forms: a real
 * button with sound and press feedback, or a plain element for use inside another control, which
 * then handles the events.
 */
import type { ComponentPropsWithRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type ButtonColor, buttonPalette, raisedStyle } from '../palette.ts';
import { AssetImage } from '../pictures/AssetImage.tsx';
import { iconButtonSizes } from './buttonSize.ts';
import { playClickSound } from './clickSound.ts';
import { sinkWhilePressed } from './press.ts';
import { RaisedFace } from './RaisedFace.tsx';

export interface IconButton3DProps
  extends Omit<ComponentPropsWithRef<'button'>, 'color' | 'children' | 'type'> {
  icon: string;
  /**
   * Side of the square in pixels, raised to 26 if smaller.
   */
  size?: number;
  /**
   * If left out, it follows from the side: 40 gives (40 - 10) * 0.72 = 21.6, rounded to 22.
   */
  iconSize?: number;
  iconAlt?: string;
  color?: ButtonColor;
  /** "div" renders the same look inside another button or a link. */
  as?: 'button' | 'div';
}

export function IconButton3D({
  icon,
  onClick,
  className,
  style,
  size = 40,
  iconSize,
  iconAlt = '',
  disabled = false,
  color = 'yellow',
  as = 'button',
  ...rest
}: IconButton3DProps) {
  const sizes = iconButtonSizes(size, iconSize);
  // The caller's `style` comes last, so it can override the colours and the computed side.
  const look = {
    className: joinClasses('raised shrink-0', disabled && 'opacity-50', className),
    style: {
      ...raisedStyle({ ...buttonPalette[color], bottomInset: 'transparent' }),
      width: sizes.side,
      height: sizes.side,
      ...style,
    },
  };
  // In a button the `aria-label` carries the name, so the picture stays silent; in the other form
  // its alt text can name the surrounding control.
  const face = (
    <RaisedFace>
      <AssetImage
        src={icon}
        alt={as === 'div' ? iconAlt : ''}
        draggable={false}
        className="object-contain"
        style={{ width: sizes.icon, height: sizes.icon }}
      />
    </RaisedFace>
  );
  // A span, since a button may not contain a div. `onClick` and `rest` are not used here; clicks
  // bubble to the parent.
  if (as === 'div') return <span {...look}>{face}</span>;
  return (
    <button
      {...rest}
      type="button"
      aria-label={iconAlt || rest['aria-label']}
      disabled={disabled}
      {...look}
      className={joinClasses('press', look.className)}
      onPointerDown={sinkWhilePressed}
      onClick={(event) => {
        playClickSound();
        onClick?.(event);
      }}
    >
      {face}
    </button>
  );
}
