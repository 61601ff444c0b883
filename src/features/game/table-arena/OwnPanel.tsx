import { Button3D } from '#ui/buttons/Button3D.tsx';
import { LivesRow } from './LivesRow.tsx';
import { Plate } from './Plate.tsx';

const hints = {
  gun: 'برای برداشتن اسلحه، آن را لمس کنید',
  items: 'اسلحه یا یکی از وسیله‌هایتان را لمس کنید',
};

interface OwnPanelProps {
  lives: number;
  startingLives: number;
  /** The user will miss his next turn. */
  isSkipped: boolean;
  /** What the user can touch on the table now. */
  hint: keyof typeof hints | null;
  /** Null while the user may not shoot. */
  onShoot: (() => void) | null;
}

/** The user's lives, and what he can do. Touches pass through it to the table, except on the button. */
export function OwnPanel({ hint, isSkipped, lives, onShoot, startingLives }: OwnPanelProps) {
  return (
    <>
      {isSkipped && <Plate className="text-[#ff9d6b]">نوبت بعدی شما رد می‌شود</Plate>}
      {hint && (
        <p dir="rtl" className="text-sm font-bold text-[#ffe9c7] [text-shadow:0_1px_4px_#000]">
          {hints[hint]}
        </p>
      )}
      {onShoot && (
        <div className="pointer-events-auto">
          <Button3D text="شلیک به خودم" color="red" height="40px" onClick={onShoot} />
        </div>
      )}
      <div className="rounded-full bg-[#0b0906b3] px-2.5 py-1">
        <LivesRow lives={lives} startingLives={startingLives} />
      </div>
    </>
  );
}
