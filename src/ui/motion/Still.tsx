import { memo, type ReactNode } from 'react';

interface StillProps {
  isStill: boolean;
  children: ReactNode;
}

/** Keeps the last content while `isStill`, so that a closing element does not change during its animation. */
export const Still = memo(
  ({ children }: StillProps) => children,
  (_, next) => next.isStill,
);
