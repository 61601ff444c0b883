/*
 * A button that opens a list's filter and shows how many filters are set. The count comes from the
 * parent, and at zero the badge is left out.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';

interface FilterButtonProps {
  label: string;
  /** Number of filters that are set. */
  count: number;
  onClick: () => void;
}

export function FilterButton({ label, count, onClick }: FilterButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      className="flex h-10 items-center gap-2 rounded-xl bg-white px-3.5 text-sm font-bold active:bg-[#d5dfec]"
      onClick={() => {
        // The sound starts before the callback, so it does not wait for the work done there.
        playClickSound();
        onClick();
      }}
    >
      <svg viewBox="0 0 20 20" className="size-4" fill="none" stroke="currentColor" aria-hidden="true">
        <path d="M2.5 5h15M5.5 10h9M8.5 15h3" strokeWidth="2.2" strokeLinecap="round" />
      </svg>
      فیلتر
      {count > 0 && (
        <span className="grid size-5 place-items-center rounded-full bg-deep text-xs text-white">
          {count}
        </span>
      )}
    </button>
  );
}
