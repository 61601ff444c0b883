import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { GlassPanel } from '#ui/panels/GlassPanel.tsx';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { castleProgress } from '../castle/castleProgress.ts';
import { useCastleRequirements } from '../castle/useCastleRequirements.ts';

interface CastleChipProps {
  /** The user's castle level. */
  castleLevel: number;
  /** The displayed level, which can be lower during the castle's celebration. */
  shownLevel: number;
  disabled: boolean;
  className?: string;
  onClick: () => void;
}

/** The castle's level and the progress to the next one. */
export function CastleChip({ castleLevel, shownLevel, disabled, className, onClick }: CastleChipProps) {
  const { data } = useCastleRequirements(castleLevel);
  const { progressPercent, progressLabel } = castleProgress(data ?? null);
  return (
    <div className={joinClasses('home-control absolute top-4 right-19 left-4', className)}>
      <button
        type="button"
        aria-label={`سطح قلعه ${castleLevel} ${progressLabel}`}
        disabled={disabled}
        className="press block w-full"
        onPointerDown={sinkWhilePressed}
        onClick={() => {
          playClickSound();
          onClick();
        }}
      >
        <GlassPanel height={48} className="rounded-xl! bg-night/50!">
          <PresetText preset="outlinedWhite" className="shrink-0 ps-3 text-lg">
            سطح قلعه {shownLevel}
          </PresetText>
          <GlossProgressBar
            size="sm"
            value={progressPercent}
            label={progressLabel}
            visualMin={12}
            visualMax={96}
            className="min-w-0 flex-1 px-3!"
            labelClassName="text-[13px]!"
          />
        </GlassPanel>
      </button>
    </div>
  );
}
