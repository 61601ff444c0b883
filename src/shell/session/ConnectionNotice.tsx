import { useStore } from 'zustand';
import { connectionStore } from '#core/connectionWatch.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';

/** Says in a lobby or a match that the connection is lost, where it covers neither buttons nor the board. */
export function ConnectionNotice({ isMatch }: { isMatch: boolean }) {
  const isLost = useStore(connectionStore, (connection) => connection.isLost);
  if (!isLost) return null;
  return (
    <p
      role="status"
      dir="rtl"
      style={{ zIndex: layerIndex('menu') }}
      className={joinClasses(
        'pointer-events-none fixed w-fit rounded-full bg-ember px-3 py-1 text-xs font-extrabold text-white shadow-lg',
        isMatch
          ? 'top-[calc(env(safe-area-inset-top,0px)+4px)] left-15'
          : 'inset-x-0 top-[calc(env(safe-area-inset-top,0px)+70px)] mx-auto',
      )}
    >
      اتصال قطع یا ضعیف است…
    </p>
  );
}
