import { useEffect, useState } from 'react';

/** Duration of the closing animation of dialogs and sheets, in milliseconds. */
const leaveMs = 170;

interface Presence {
  isDrawn: boolean;
  isLeaving: boolean;
  /** The element's `key`: one that opens again during its closing animation begins anew, like after it. */
  opening: number;
}

/** Keeps an element mounted until its closing animation has ended. */
export function usePresence(open: boolean): Presence {
  const [isDrawn, setIsDrawn] = useState(open);
  const [wasOpen, setWasOpen] = useState(open);
  const [opening, setOpening] = useState(0);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setOpening(opening + 1);
  }
  // The timer of the last closing may still fire after the new opening was rendered.
  if (open && !isDrawn) setIsDrawn(true);

  useEffect(() => {
    if (open || !isDrawn) return;
    const timer = setTimeout(() => setIsDrawn(false), leaveMs);
    return () => clearTimeout(timer);
  }, [open, isDrawn]);

  return { isDrawn: open || isDrawn, isLeaving: !open, opening };
}
