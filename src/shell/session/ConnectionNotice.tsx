import { useEffect, useState } from 'react';
import { getSocket } from '#core/channel.ts';
import { watchConnection } from '#core/connectionWatch.ts';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';
import { layerIndex } from '#ui/layers.ts';

/** Says over a room or a match that the connection is lost, without covering the board. */
export function ConnectionNotice() {
  const token = useLiveSessionToken();
  const [isLost, setIsLost] = useState(false);
  useEffect(() => (token ? watchConnection(getSocket(token), setIsLost) : undefined), [token]);
  if (!isLost) return null;
  return (
    <p
      role="status"
      dir="rtl"
      style={{ zIndex: layerIndex('menu') }}
      className="pointer-events-none fixed left-15 top-[calc(env(safe-area-inset-top,0px)+12px)] rounded-full bg-ember px-3 py-1 text-xs font-extrabold text-white shadow-lg"
    >
      اتصال قطع یا ضعیف است…
    </p>
  );
}
