/**
 * Draws a padlock in the current text colour, hidden from screen readers as mere decoration.
 */
export function LockIcon() {
  return (
    <svg viewBox="0 0 16 16" className="size-4 shrink-0" aria-hidden="true">
      <path d="M5 7V5a3 3 0 0 1 6 0v2" fill="none" stroke="currentColor" strokeWidth="2" />
      <rect x="2.500" y="7" width="11" height="7.500" rx="2" fill="currentColor" />
    </svg>
  );
}
