/*
 * Renders one labelled button with a raised icon face tinted by the colour the caller picks. A
 * click plays the shared sound and then hands over to the caller's `onClick`, which decides
 * everything else. `description` names the button for screen readers and doubles as the tooltip
 * unless a separate one is given.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { RaisedFace } from '#ui/buttons/RaisedFace.tsx';
import { type ButtonColor, buttonPalette, raisedStyle } from '#ui/palette.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

interface ProfileActionProps {
  icon: string;
  color: ButtonColor;
  /** Short text under the button. */
  label: string;
  /** Accessible name and tooltip. */
  description: string;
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
  return (
    <button
      type="button"
      aria-label={description}
      title={tooltip}
      disabled={disabled}
      className="press profile-action"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        // The browser fires no click on a disabled button, so neither sound nor handler runs then.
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
