import type { ReactNode } from 'react';
import { Spinner } from './Spinner.tsx';

/** Stands in the board's place while the board loads. It waits a moment, as most boards come at once. */
export const LoadingSign = ({ children }: { children?: ReactNode }) => (
  <div
    dir="rtl"
    role="status"
    className="pointer-events-none absolute inset-0 z-5 grid animate-[fade-in_200ms_400ms_both] place-content-center justify-items-center gap-3 text-center font-bold text-white"
  >
    <span className="rounded-full bg-night/75 p-2">
      <Spinner className="block size-10 border-4" />
    </span>
    <p className="rounded-full bg-night/75 px-4 py-1">در حال بارگذاری بازی…</p>
    {children}
  </div>
);
