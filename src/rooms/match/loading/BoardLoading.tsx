import { LoadingSign } from '#board-kit/loading/LoadingSign.tsx';
import { useIsBoardStuck } from '#features/game/boardModules.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

/** Offers a reload when the board's code does not come. */
export const BoardLoading = ({ gameSlug }: { gameSlug: string }) => (
  <LoadingSign>
    {useIsBoardStuck(gameSlug) && (
      <Button3D text="رفرش" color="green" className="pointer-events-auto" onClick={() => location.reload()} />
    )}
  </LoadingSign>
);
