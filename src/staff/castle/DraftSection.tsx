/*
 * Lays out pieces of a castle level's edit form: a titled card, and rows for it that each carry a
 * delete button. Neither component keeps state, so a deletion goes out through a callback and
 * comes back as new props.
 */
import type { ReactNode } from 'react';
import { QuietButton } from '../lists/QuietButton.tsx';
import type { CastleLevelDraft } from './castleDraft.ts';
import type { CastleContent } from './useCastleLevels.ts';

export interface DraftSectionProps {
  content: CastleContent;
  draft: CastleLevelDraft;
  isSaving: boolean;
  /**
   * Takes a whole draft, not a patch: the caller carries over the fields it did not touch.
   */
  onChange: (draft: CastleLevelDraft) => void;
}

export function DraftSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-2 rounded-2xl bg-white/70 p-3">
      <h3 className="text-sm font-extrabold">{title}</h3>
      {children}
    </section>
  );
}

interface DraftRowProps {
  picture?: ReactNode;
  title: string;
  line: string;
  disabled: boolean;
  onDelete: () => void;
}

/**
 * Renders a list item, so the caller supplies the list element around it. The button's label
 * includes the title to tell the rows' delete buttons apart for screen readers.
 */
export function DraftRow({ picture, title, line, disabled, onDelete }: DraftRowProps) {
  return (
    <li className="flex items-center gap-2 rounded-xl bg-white p-2">
      {picture}
      <span className="min-w-0 flex-1">
        <span className="block truncate text-sm font-bold">{title}</span>
        <span className="block truncate text-xs font-bold text-ink/70">{line}</span>
      </span>
      <QuietButton
        aria-label={`حذف ${title}`}
        className="text-[#be123c]"
        disabled={disabled}
        onClick={onDelete}
      >
        حذف
      </QuietButton>
    </li>
  );
}
