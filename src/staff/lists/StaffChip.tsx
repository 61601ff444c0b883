/*
 * Draws a short text as a small label, coloured by tone and cut short when it does not fit.
 */
import { joinClasses } from '#ui/joinClasses.ts';

/**
 * The keys are also the allowed values of `tone`, so a colour added here is accepted at once.
 */
const tones = {
  amber: 'bg-[#fdeec0] text-[#855408]',
  green: 'bg-[#d9f5d2] text-[#23701a]',
  blue: 'bg-[#dbeafe] text-[#1d4ed8]',
  violet: 'bg-[#ebe0ff] text-[#6527c4]',
  rose: 'bg-[#ffe0e6] text-[#be123c]',
  grey: 'bg-[#e6e9f0] text-[#4a4f6b]',
} as const;

interface StaffChipProps {
  text: string;
  tone?: keyof typeof tones;
  className?: string;
}

/**
 * Without a tone no colours are set, which leaves them to `className`.
 */
export function StaffChip({ text, tone, className }: StaffChipProps) {
  return (
    <span
      dir="auto"
      className={joinClasses(
        'truncate rounded-md px-1 py-0.5 text-[10.5px] leading-4 font-bold',
        tone && tones[tone],
        className,
      )}
    >
      {text}
    </span>
  );
}
