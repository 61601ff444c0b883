/*
 * Draws a round-the-clock visible button near the bottom of the screen, placed through a portal
 * into the element with the id `root`. It shows an icon, or a spinner while loading, and leaves
 * clicks to the caller's handler.
 */
import type { ComponentPropsWithRef } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '../joinClasses.ts';
import { layerIndex } from '../layers.ts';
import type { ButtonColor } from '../palette.ts';
import { plusIconUrl } from '../pictures/pictures.ts';
import { IconButton3D } from './IconButton3D.tsx';
import { sinkWhilePressed } from './press.ts';

/** On wide screens inside the pages, which are at most 72rem wide. */
const sides = {
  right: 'right-[max(1rem,50vw-34.5rem)] md:right-[max(1.5rem,50vw-34.5rem)]',
  left: 'left-[max(1rem,50vw-34.5rem)] md:left-[max(1.5rem,50vw-34.5rem)]',
};

interface FloatingActionButtonProps extends Omit<ComponentPropsWithRef<'button'>, 'color'> {
  /**
   * Also disables the button, whatever `disabled` says.
   */
  isLoading?: boolean;
  position?: 'right' | 'left';
  iconSrc?: string;
  iconAlt?: string;
  color?: ButtonColor;
  /**
   * Pixels for the spinner and the icon alike, but the icon button is at least 26 wide: 20 gives a
   * spinner of 20 and an icon button of 26.
   */
  size?: number;
  /** Distance from the bottom edge; a number is pixels. */
  bottomOffset?: number | string;
}

/**
 * `rest` comes after the press handler and `style` after the defaults, so a caller can replace the
 * press feedback, `bottom` and `zIndex`. The icon is rendered as "div" because a button must not
 * contain another button.
 */
export function FloatingActionButton({
  isLoading = false,
  disabled,
  position = 'right',
  iconSrc = plusIconUrl,
  iconAlt = '',
  color = 'yellow',
  size = 64,
  className,
  bottomOffset = 110,
  style,
  ...rest
}: FloatingActionButtonProps) {
  // Without that element nothing is drawn. Rendering there keeps a transformed parent from
  // becoming the frame of reference for the `fixed` position.
  const root = document.getElementById('root');
  if (!root) return null;
  return createPortal(
    <button
      type="button"
      onPointerDown={sinkWhilePressed}
      {...rest}
      disabled={disabled || isLoading}
      className={joinClasses('press fixed disabled:opacity-60', sides[position], className)}
      style={{ bottom: bottomOffset, zIndex: layerIndex('floatingButton'), ...style }}
    >
      {isLoading ? (
        <span
          className="block animate-spin rounded-full border-[6px] border-white/35 border-t-white"
          style={{ width: size, height: size }}
        />
      ) : (
        <IconButton3D as="div" icon={iconSrc} iconAlt={iconAlt} color={color} size={size} />
      )}
    </button>,
    root,
  );
}
