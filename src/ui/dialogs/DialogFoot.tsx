import type { ReactNode } from 'react';

/**
 * Keeps a dialog's main button visible while the content scrolls. On low screens, such as above an open keyboard, it
 * would cover most of the content, so it scrolls with it.
 */
export function DialogFoot({ children }: { children: ReactNode }) {
  return (
    <div className="-bottom-3 z-30 -mx-3 -mb-3 flex justify-center bg-linear-to-t from-[#fdebcd] from-70% px-3 pt-5 pb-3 [@media(height>30rem)]:sticky">
      {children}
    </div>
  );
}
