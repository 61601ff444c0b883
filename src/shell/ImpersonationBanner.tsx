import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/Button3D.tsx';

interface ImpersonationBannerProps {
  /** Laid over the page instead of above its content. */
  isOver: boolean;
  zIndex: number;
}

export function ImpersonationBanner({ isOver, zIndex }: ImpersonationBannerProps) {
  const navigate = useNavigate();
  const { user, isImpersonating, exitImpersonation } = useStore(sessionStore);
  if (!isImpersonating) return null;

  const returnToPanel = async () => {
    await exitImpersonation();
    navigate(getStaffHomePath(sessionStore.getState().user?.role), { replace: true });
  };

  const place = isOver
    ? 'fixed inset-x-0 top-0 pt-[max(0.5rem,env(safe-area-inset-top))]'
    : 'sticky top-0 pt-2';
  return (
    <div
      dir="rtl"
      style={{ zIndex }}
      className={`${place} pointer-events-auto flex items-center justify-between gap-3 bg-amber-400 px-4 pb-2 text-sm font-extrabold text-amber-950`}
    >
      <span className="truncate">حالت سوئیچ · {user?.fullName || user?.userId || 'ربات'}</span>
      <Button3D text="بازگشت به پنل" height="30px" width="8.5rem" onClick={returnToPanel} />
    </div>
  );
}
