/*
 * Draws a progress bar whose fill covers a narrower range than the value it stands for, with a
 * label over the track. The value is first limited to 0 to 100, and both the fill and the default
 * label use that result.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { PresetText } from '../text/PresetText.tsx';

const sizes = {
  sm: { row: 'h-8', track: 'h-5 p-px', label: 'text-[8px] md:text-[9px]' },
  md: { row: 'h-11', track: 'h-7 p-0.5', label: 'text-[10px]' },
} as const;

interface GlossProgressBarProps {
  /** 0 to 100. */
  value: number;
  label?: ReactNode;
  size?: keyof typeof sizes;
  /** Displayed width in per cent at the values 0 and 100. */
  visualMin?: number;
  visualMax?: number;
  className?: string;
  trackClassName?: string;
  labelClassName?: string;
}

export function GlossProgressBar({
  value,
  label,
  size = 'md',
  visualMin = 20,
  visualMax = 95,
  className,
  trackClassName,
  labelClassName,
}: GlossProgressBarProps) {
  // With the default range, 50 fills 20 + 0.5 × 75 = 57.5 % of the track, while the label still
  // says 50%. A value of 130 counts as 100 and fills 95 %.
  const percent = Math.min(100, Math.max(0, value));
  const look = sizes[size];
  return (
    <div dir="ltr" className={joinClasses('relative flex items-center px-8', look.row, className)}>
      <div className={joinClasses('gloss-track', look.track, trackClassName)}>
        <div
          className="gloss-fill"
          style={{ width: `${visualMin + (percent / 100) * (visualMax - visualMin)}%` }}
        />
        <PresetText
          preset="outlinedWhite"
          dir="ltr"
          className={joinClasses('gloss-label', look.label, labelClassName)}
        >
          {label ?? `${Math.round(percent)}%`}
        </PresetText>
      </div>
    </div>
  );
}
