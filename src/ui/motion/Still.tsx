import { memo, type ReactNode } from 'react';

interface StillProps {
  isStill: boolean;
  children: ReactNode;
}

/** Goes on showing the last content while `isStill`: what leaves the screen must not change on its way out. */
export const Still = memo(
  ({ children }: StillProps) => children,
  (_, next) => next.isStill,
);
