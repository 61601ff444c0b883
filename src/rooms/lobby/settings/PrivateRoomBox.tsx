/*
 * Offers the choice of a private room in one of two forms. Unlocked, it is a switch controlled by
 * the parent. Locked, the whole box is one button that leads to the offer; it ignores the checked
 * value and never reports a change.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

interface PrivateRoomBoxProps {
  checked: boolean;
  /** Without a subscription a tap on the box opens the offer. */
  isLocked: boolean;
  onChange: (checked: boolean) => void;
  onUnlock: () => void;
}

const title = 'شخصی‌سازی اتاق';

export function PrivateRoomBox({ checked, isLocked, onChange, onUnlock }: PrivateRoomBoxProps) {
  // Shared by both forms, so the wording stays the same when the lock goes.
  const text = (
    <span className="min-w-0 flex-1 text-start">
      <span className="block font-extrabold">{title}</span>
      <span className="block text-sm leading-6 opacity-75">
        فقط افرادی که از لیست دوستان برایشان دعوت ارسال شده باشد می‌توانند وارد شوند.
      </span>
    </span>
  );
  if (!isLocked) {
    return (
      <div className="flex items-center gap-3 rounded-2xl bg-white/70 p-3">
        {text}
        <ToggleSwitch checked={checked} onChange={onChange} aria-label={title} />
      </div>
    );
  }
  // The switch in here is only drawn, since a button must not contain another control. It is
  // hidden from screen readers, which read the button's own label.
  return (
    <button
      type="button"
      aria-label="شخصی‌سازی اتاق با اشتراک فعال می‌شود"
      title="برای شخصی‌سازی اتاق اشتراک تهیه کنید"
      className="press relative flex w-full items-center gap-3 rounded-2xl bg-[#b9c6d6] p-3 ps-10"
      onClick={() => {
        playClickSound();
        onUnlock();
      }}
    >
      <SpriteIcon name="lock" size={30} className="absolute! -top-2 -right-1.5" />
      {text}
      <span aria-hidden="true" className="h-[31px] w-[51px] shrink-0 rounded-full bg-white/60 p-0.5">
        <span className="block size-[27px] rounded-full bg-white" />
      </span>
    </button>
  );
}
