import { useEffect, useState } from 'react';

/** How long a closed dialog or sheet stays to play its way out. */
const leaveMs = 170;

/** Keeps something drawn until its leaving animation has ended. */
export function usePresence(open: boolean): { isDrawn: boolean; isLeaving: boolean } {
  const [isDrawn, setIsDrawn] = useState(open);
  if (open && !isDrawn) setIsDrawn(true);

  useEffect(() => {
    if (open || !isDrawn) return;
    const timer = setTimeout(() => setIsDrawn(false), leaveMs);
    return () => clearTimeout(timer);
  }, [open, isDrawn]);

  return { isDrawn: open || isDrawn, isLeaving: !open };
}
