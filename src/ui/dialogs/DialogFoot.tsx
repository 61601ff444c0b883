import type { ReactNode } from 'react';

/** Keeps a dialog's main button in view while what is above it scrolls. */
export function DialogFoot({ children }: { children: ReactNode }) {
  return (
    <div className="sticky -bottom-3 -mx-3 -mb-3 flex justify-center bg-linear-to-t from-[#fdebcd] from-70% px-3 pt-5 pb-3">
      {children}
    </div>
  );
}
