/*
 * Draws a raised button that sinks while pressed and plays the click sound before the caller's
 * action. It knows no value or limit; the slider computes the step.
 */
import { playClickSound } from '../buttons/clickSound.ts';
import { sinkWhilePressed } from '../buttons/press.ts';
import { RaisedFace } from '../buttons/RaisedFace.tsx';
import { buttonPalette, raisedStyle } from '../palette.ts';

interface StepButtonProps {
  text: string;
  /**
   * Becomes the accessible name, since the visible text is just a sign such as "+".
   */
  description: string;
  onClick: () => void;
}

/** The minus or plus button beside a slider. */
export function StepButton({ text, description, onClick }: StepButtonProps) {
  return (
    <button
      type="button"
      aria-label={description}
      className="press raised size-11 shrink-0"
      style={raisedStyle(buttonPalette.blue)}
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <RaisedFace className="text-2xl leading-none font-black text-white">{text}</RaisedFace>
    </button>
  );
}
