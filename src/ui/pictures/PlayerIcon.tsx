/**
 * Outlines on a 24 × 24 grid, which `PlayerIcon` scales to `size` and draws in the current text
 * colour.
 */
const shapes = {
  play: 'M7 4.500v15l12-7.500z',
  pause: 'M6 5h4v14H6zM14 5h4v14h-4z',
  note: 'M9 17.500V5l10-2v12.500M9 17.500a2.500 2.500 0 1 1-5 0 2.500 2.500 0 0 1 5 0zM19 15.500a2.500 2.500 0 1 1-5 0 2.500 2.500 0 0 1 5 0z',
  close: 'M6 6l12 12M18 6L6 18',
} as const;

/** Icons of media players. */
export function PlayerIcon({ name, size = 16 }: { name: keyof typeof shapes; size?: number }) {
  // `note` and `close` consist of open lines, so they are drawn with a thicker stroke and no fill.
  const isFilled = name === 'play' || name === 'pause';
  return (
    <svg viewBox="0 0 24 24" width={size} height={size} aria-hidden="true">
      <path
        d={shapes[name]}
        fill={isFilled ? 'currentColor' : 'none'}
        stroke="currentColor"
        strokeWidth={isFilled ? 1 : 3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
}
