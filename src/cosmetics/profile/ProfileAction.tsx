/*
 * Draws a raised round icon button with a short label below it, and plays the click sound before
 * it hands the click to the caller.
 */
import { AssetImage } from '#ui/AssetImage.tsx';
import { playClickSound } from '#ui/clickSound.ts';
import { type ButtonColor, buttonPalette, raisedStyle } from '#ui/palette.ts';
import { sinkWhilePressed } from '#ui/press.ts';
import { RaisedFace } from '#ui/RaisedFace.tsx';

interface ProfileActionProps {
  icon: string;
  color: ButtonColor;
  /** Short text under the button. */
  label: string;
  /** What assistive technology and the tooltip say. */
  description: string;
  /**
   * Takes the description when left out; an empty string is kept as given.
   */
  tooltip?: string;
  disabled: boolean;
  onClick: () => void;
}

export function ProfileAction({
  icon,
  color,
  label,
  description,
  tooltip = description,
  disabled,
  onClick,
}: ProfileActionProps) {
  // The aria-label replaces the visible label as the button's accessible name, so the description
  // must make sense by itself. A disabled button gets no click, hence no sound either.
  return (
    <button
      type="button"
      aria-label={description}
      title={tooltip}
      disabled={disabled}
      className="press profile-action"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <span className="raised size-11" style={raisedStyle(buttonPalette[color])}>
        <RaisedFace>
          <AssetImage src={icon} draggable={false} className="size-6" />
        </RaisedFace>
      </span>
      {label}
    </button>
  );
}
