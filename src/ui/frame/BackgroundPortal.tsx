import { createContext, type ReactNode, useContext } from 'react';
import { createPortal } from 'react-dom';

/** Container over the background picture; null until it is mounted. */
export const BackgroundPortalHostContext = createContext<HTMLElement | null>(null);

/** Renders its children on the background picture, so that they move and zoom with it. */
export function BackgroundPortal({ children }: { children: ReactNode }) {
  const host = useContext(BackgroundPortalHostContext);
  return host && createPortal(children, host);
}
