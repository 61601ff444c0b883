import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { RaisedFace } from '#ui/buttons/RaisedFace.tsx';
import { type ButtonColor, buttonPalette, raisedStyle } from '#ui/palette.ts';
import { PresetText } from '#ui/text/PresetText.tsx';

interface ActionButtonProps {
  text: string;
  color?: ButtonColor;
  className: string;
  onPress: () => void;
}

/** A round button over the 3D view that acts as soon as a finger touches it. */
export function ActionButton({ text, color = 'blue', className, onPress }: ActionButtonProps) {
  return (
    <button
      type="button"
      className={`press raised raised-round size-20 touch-none ${className}`}
      style={raisedStyle(buttonPalette[color])}
      onPointerDown={(event) => {
        event.stopPropagation();
        sinkWhilePressed(event);
        onPress();
      }}
      onClick={({ detail }) => {
        // A click without a pointer comes from the keyboard.
        if (detail === 0) onPress();
      }}
    >
      <RaisedFace>
        <PresetText preset="outlinedWhite" className="block text-lg leading-6">
          {text}
        </PresetText>
      </RaisedFace>
    </button>
  );
}
