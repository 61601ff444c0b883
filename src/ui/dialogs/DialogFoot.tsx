import type { ReactNode } from 'react';

/** Sticky footer: keeps a dialog's main button visible while the content scrolls. */
export function DialogFoot({ children }: { children: ReactNode }) {
  return (
    <div className="sticky -bottom-3 z-30 -mx-3 -mb-3 flex justify-center bg-linear-to-t from-[#fdebcd] from-70% px-3 pt-5 pb-3">
      {children}
    </div>
  );
}
