import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { GlassPanel } from '#ui/panels/GlassPanel.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import type { SpriteName } from '#ui/pictures/spriteAtlas.ts';

interface HomeButtonProps {
  sprite: SpriteName;
  label: string;
  /** Positions the button on the page. */
  className: string;
  disabled: boolean;
  onClick?: () => void;
}

/** One of the square buttons around the castle. */
export function HomeButton({ sprite, label, className, disabled, onClick }: HomeButtonProps) {
  return (
    <div className={joinClasses('home-control absolute', className)}>
      <button
        type="button"
        aria-label={label}
        disabled={disabled}
        className="press hit-area relative block"
        onPointerDown={sinkWhilePressed}
        onClick={() => {
          playClickSound();
          onClick?.();
        }}
      >
        <GlassPanel height={48} className="size-12 rounded-xl! bg-night/50!">
          <SpriteIcon name={sprite} size={40} className="mx-auto" />
        </GlassPanel>
      </button>
    </div>
  );
}
