import type { ReactNode } from 'react';

/** A dark plate on which texts stay readable over the 3D view. */
export function Plate({ children, className = '' }: { children: ReactNode; className?: string }) {
  return (
    <div
      dir="rtl"
      className={`rounded-2xl border border-[#ffca7a40] bg-[#0b0906cc] px-4 py-1.5 text-center text-sm font-bold text-[#ffe9c7] ${className}`}
    >
      {children}
    </div>
  );
}
