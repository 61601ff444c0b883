interface ActionButtonProps {
  text: string;
  className: string;
  onPress: () => void;
}

/** A round button over the 3D view that acts as soon as a finger touches it. */
export function ActionButton({ text, className, onPress }: ActionButtonProps) {
  return (
    <button
      type="button"
      className={`size-20 touch-none rounded-full border border-white/60 bg-night/45 font-bold text-white active:scale-95 active:bg-night/75 ${className}`}
      onPointerDown={(event) => {
        event.stopPropagation();
        onPress();
      }}
      onClick={({ detail }) => {
        // A click without a pointer comes from the keyboard.
        if (detail === 0) onPress();
      }}
    >
      {text}
    </button>
  );
}
