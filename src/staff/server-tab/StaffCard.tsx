import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

const frames = {
  plain: 'border-transparent',
  amber: 'border-[#f0a818] bg-[#fffaf0]',
  sky: 'border-[#38a5e8] bg-[#f3faff]',
  violet: 'border-[#9a6cf0] bg-[#faf7ff]',
} as const;

interface StaffCardProps {
  title: string;
  note?: string;
  /** Colour of the frame while a switch of the card is on. */
  frame?: keyof typeof frames;
  /** Beside the title. */
  action?: ReactNode;
  children: ReactNode;
}

/** One card of the server tab. */
export function StaffCard({ title, note, frame = 'plain', action, children }: StaffCardProps) {
  return (
    <section
      aria-label={title}
      className={joinClasses(
        'flex shrink-0 flex-col gap-3 rounded-2xl border-2 bg-white p-3.5 transition-colors',
        frames[frame],
      )}
    >
      <header className="flex items-start justify-between gap-3">
        <div className="min-w-0">
          <h2 className="text-base font-extrabold">{title}</h2>
          {note && <p className="mt-0.5 text-xs leading-5 font-medium text-ink/70">{note}</p>}
        </div>
        {action}
      </header>
      {children}
    </section>
  );
}

/** A failure under the fields of a card. */
export function CardError({ text }: { text: string | null }) {
  if (!text) return null;
  return (
    <p role="alert" dir="auto" className="text-sm font-bold text-[#be123c]">
      {text}
    </p>
  );
}
