import { memo, type ReactNode } from 'react';

interface FreezeProps {
  isFrozen: boolean;
  children: ReactNode;
}

/** Keeps the last content while `isFrozen`, so that a closing element does not change during its animation. */
export const Freeze = memo(
  ({ children }: FreezeProps) => children,
  (_, next) => next.isFrozen,
);
