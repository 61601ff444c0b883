import { useEffect, useState } from 'react';

const countMs = 600;

/** Counts from zero to the points, unless the user prefers less motion. */
export function CountedPoints({ points }: { points: number }) {
  const [isStill] = useState(() => matchMedia('(prefers-reduced-motion: reduce)').matches);
  const [counted, setCounted] = useState(0);
  useEffect(() => {
    if (isStill) return;
    const startedAt = performance.now();
    const count = () => {
      const left = Math.max(0, 1 - (performance.now() - startedAt) / countMs);
      setCounted(Math.round(points * (1 - left ** 3)));
      if (left > 0) frame = requestAnimationFrame(count);
    };
    let frame = requestAnimationFrame(count);
    return () => cancelAnimationFrame(frame);
  }, [points, isStill]);

  return (
    <span className="grid text-end">
      {/* Keeps the width, and is what screen readers read. */}
      <span className="col-start-1 row-start-1 opacity-0">{points}</span>
      <span aria-hidden="true" className="col-start-1 row-start-1">
        {isStill ? points : counted}
      </span>
    </span>
  );
}
