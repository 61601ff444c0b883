import { Button3D } from '#ui/buttons/Button3D.tsx';

interface LudoRollPromptProps {
  isMyTurn: boolean;
  canRoll: boolean;
  canMove: boolean;
  onRoll: () => void;
}

/** The viewer's next action. It keeps its height when empty, so that the board does not move. */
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
