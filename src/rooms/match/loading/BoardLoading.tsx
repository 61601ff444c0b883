import { useIsBoardStuck } from '#features/game/boardModules.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { Spinner } from './Spinner.tsx';

/** Stands in the board's place while the board loads. It waits a moment, as most boards come at once. */
export function BoardLoading({ gameSlug }: { gameSlug: string }) {
  const isStuck = useIsBoardStuck(gameSlug);
  return (
    <div
      dir="rtl"
      role="status"
      className="pointer-events-none absolute inset-0 z-5 grid animate-[fade-in_200ms_400ms_both] place-content-center justify-items-center gap-3 text-center font-bold text-white"
    >
      <Spinner className="size-10 border-4" />
      <p className="rounded-full bg-night/75 px-4 py-1">در حال بارگذاری بازی…</p>
      {isStuck && (
        <Button3D
          text="رفرش"
          color="green"
          className="pointer-events-auto"
          onClick={() => location.reload()}
        />
      )}
    </div>
  );
}
