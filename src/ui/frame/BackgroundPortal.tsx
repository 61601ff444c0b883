import { createContext, type ReactNode, useContext } from 'react';
import { createPortal } from 'react-dom';

/** The element over the background picture; null until it exists. */
export const BackgroundPortalHostContext = createContext<HTMLElement | null>(null);

/** Draws its children on the background picture, with which they slide and zoom. */
export function BackgroundPortal({ children }: { children: ReactNode }) {
  const host = useContext(BackgroundPortalHostContext);
  return host && createPortal(children, host);
}
