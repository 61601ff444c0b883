/**
 * Draws a round icon button from a single SVG path. `label` is both tooltip and accessible name,
 * since the icon is hidden from screen readers. The stroke follows the button's text colour, and
 * `className` is added to the fixed classes without replacing them.
 */
interface GalleryButtonProps {
  label: string;
  /** SVG path in a 24 × 24 view box. */
  icon: string;
  disabled?: boolean;
  className?: string;
  onClick: () => void;
}

export function GalleryButton({ label, icon, disabled, className = '', onClick }: GalleryButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      disabled={disabled}
      onClick={onClick}
      className={`press grid size-11 place-items-center rounded-full bg-white/15 text-white disabled:opacity-50 ${className}`}
    >
      <svg viewBox="0 0 24 24" className="size-6" aria-hidden="true">
        <path
          d={icon}
          fill="none"
          stroke="currentColor"
          strokeWidth="2.8"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
    </button>
  );
}
