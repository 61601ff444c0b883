import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/Button3D.tsx';

/** Room that the pages leave for it under the header, in pixels. */
export const impersonationBannerHeight = 52;

interface ImpersonationBannerProps {
  /** CSS length from the top of the screen; null lays the banner over a page without a header. */
  top: string | null;
  zIndex: number;
}

export function ImpersonationBanner({ top, zIndex }: ImpersonationBannerProps) {
  const navigate = useNavigate();
  const { user, isImpersonating, exitImpersonation } = useStore(sessionStore);
  if (!isImpersonating) return null;

  const returnToPanel = async () => {
    await exitImpersonation();
    navigate(getStaffHomePath(sessionStore.getState().user?.role), { replace: true });
  };

  return (
    <div
      dir="rtl"
      style={{ zIndex, top: top ?? 0, paddingTop: top ? 8 : 'max(0.5rem, env(safe-area-inset-top))' }}
      className="pointer-events-auto fixed inset-x-0 flex items-center justify-between gap-3 bg-amber-400 px-4 pb-2 text-sm font-extrabold text-amber-950"
    >
      <span className="truncate">حالت سوئیچ · {user?.fullName || user?.userId || 'ربات'}</span>
      <Button3D text="بازگشت به پنل" height="30px" width="8.5rem" onClick={returnToPanel} />
    </div>
  );
}
