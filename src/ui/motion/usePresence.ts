import { useEffect, useState } from 'react';

/** Duration of the closing animation of dialogs and sheets, in milliseconds. */
const leaveMs = 170;

/** Keeps an element mounted until its closing animation has ended. */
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
