/*
 * Draws a raised button with a text, coloured from the palette. The given face height is turned
 * into the height of the frame, which sets both the least height and the size of the text.
 * Pressing sinks the button, and a click plays the sound before the caller's handler runs.
 */
import type { ComponentPropsWithRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type ButtonColor, buttonPalette, raisedStyle } from '../palette.ts';
import { PresetText } from '../text/PresetText.tsx';
import type { TextPreset } from '../text/textPresets.ts';
import { buttonFrameHeight } from './buttonSize.ts';
import { playClickSound } from './clickSound.ts';
import { sinkWhilePressed } from './press.ts';
import { RaisedFace } from './RaisedFace.tsx';

/**
 * `style` and `type` are left out because the button sets them itself; `color` is left out to be a
 * palette name instead of the HTML attribute.
 */
interface Button3DProps
  extends Omit<ComponentPropsWithRef<'button'>, 'color' | 'children' | 'type' | 'style'> {
  text: string;
  /** Least height of the face, such as "36px"; the border is added to it. It grows with a text that takes more lines. */
  height?: string | number;
  width?: string | number;
  textPreset?: TextPreset;
  textClassName?: string;
  color?: ButtonColor;
}

/**
 * `rest` is spread first, so the fixed attributes win: the button never submits a form, and an
 * `onPointerDown` of the caller is replaced.
 */
export function Button3D({
  text,
  onClick,
  className,
  height = 'auto',
  width = 'auto',
  textPreset = 'outlinedWhite',
  textClassName,
  disabled = false,
  color = 'black',
  ...rest
}: Button3DProps) {
  // Includes the border, so the limit of 50 that picks the text size below is measured on the
  // frame, not on the face.
  const frameHeight = buttonFrameHeight(height);
  return (
    <button
      {...rest}
      type="button"
      disabled={disabled}
      className={joinClasses('press raised', disabled && 'opacity-50', className)}
      style={{ ...raisedStyle(buttonPalette[color]), width, minHeight: frameHeight }}
      onPointerDown={sinkWhilePressed}
      onClick={(event) => {
        playClickSound();
        onClick?.(event);
      }}
    >
      {/* A long word extends over the padding instead of breaking. */}
      <RaisedFace
        className={joinClasses('wrap-normal', frameHeight < 50 ? 'px-3 text-lg/5' : 'px-5 text-2xl')}
      >
        <PresetText preset={textPreset} className={textClassName} dir="auto">
          {text}
        </PresetText>
      </RaisedFace>
    </button>
  );
}
