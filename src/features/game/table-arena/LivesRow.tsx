/**
 * Draws lives as a row of hearts, which assistive technology meets as one image labelled with the
 * number.
 */
interface LivesRowProps {
  lives: number;
  startingLives: number;
}

/** Filled hearts for the lives that are left, grey ones for those lost. */
export function LivesRow({ lives, startingLives }: LivesRowProps) {
  // Lives above the starting number widen the row: 5 lives of 4 give five red hearts, 2 of 4 give
  // two red and two grey.
  const count = Math.max(startingLives, lives);
  return (
    <div role="img" aria-label={`${lives} جان`} className="flex flex-wrap justify-center gap-0.5">
      {Array.from({ length: count }, (_, place) => `heart-${place}`).map((key, place) => (
        <svg key={key} viewBox="0 0 24 22" className="size-3.5" aria-hidden="true">
          <path
            d="M12 21 C-6 9 4 -3 12 5 C20 -3 30 9 12 21Z"
            fill={place < lives ? '#ff4d5e' : '#6b7280'}
            stroke="#00000066"
          />
        </svg>
      ))}
    </div>
  );
}
