import { Button3D } from '#ui/buttons/Button3D.tsx';

interface LudoRollPromptProps {
  isMyTurn: boolean;
  canRoll: boolean;
  canMove: boolean;
  onRoll: () => void;
}

/** What the viewer can do now. It keeps its place while there is nothing to do, or the board would jump. */
export function LudoRollPrompt({ isMyTurn, canRoll, canMove, onRoll }: LudoRollPromptProps) {
  return (
    <div dir="rtl" className="ludo-prompt">
      {canRoll && <Button3D text="تاس بریز" color="green" height="44px" width="11rem" onClick={onRoll} />}
      {isMyTurn && !canRoll && (
        <p className="ludo-hint">{canMove ? 'مهره‌ای که می‌درخشد را لمس کن' : 'صبر کن...'}</p>
      )}
    </div>
  );
}
