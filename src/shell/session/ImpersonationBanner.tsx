import { useRef } from 'react';
import { createPortal } from 'react-dom';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { useModal } from '#ui/dialogs/useModal.ts';
import { type Layer, layerIndex } from '#ui/layers.ts';

/** Height in pixels that pages reserve for it under the header. */
export const impersonationBannerHeight = 52;

interface ImpersonationBannerProps {
  /** CSS length from the top of the screen; null places the banner over a page without a header. */
  top: string | null;
  layer: Layer;
  /** The banner is shown over a gate as the only way back, so it takes the keyboard focus. */
  isOverGate: boolean;
}

export function ImpersonationBanner({ top, layer, isOverGate }: ImpersonationBannerProps) {
  const navigate = useNavigate();
  const { user, isImpersonating, exitImpersonation } = useStore(sessionStore);
  const bar = useRef<HTMLDivElement>(null);
  useModal(isImpersonating && isOverGate, bar, layer, null);
  if (!isImpersonating) return null;

  const returnToPanel = async () => {
    await exitImpersonation();
    navigate(getStaffHomePath(sessionStore.getState().user?.role), { replace: true });
  };

  const banner = (
    <div
      ref={bar}
      tabIndex={-1}
      dir="rtl"
      style={{
        zIndex: layerIndex(layer),
        top: top ?? 0,
        paddingTop: top ? 8 : 'max(0.5rem, env(safe-area-inset-top))',
      }}
      className="pointer-events-auto fixed inset-x-0 flex outline-none items-center justify-between gap-3 bg-amber-400 px-4 pb-2 text-sm font-extrabold text-amber-950"
    >
      <span className="truncate">حالت سوئیچ · {user?.fullName || user?.userId || 'ربات'}</span>
      <Button3D text="بازگشت به پنل" height="30px" width="8.5rem" onClick={returnToPanel} />
    </div>
  );
  return isOverGate ? createPortal(banner, document.body) : banner;
}
