/*
 * Bottom sheet that explains in three steps how to add the web app to the home screen. Each step
 * pairs a picture with the English label to look for and a Persian description, so the icons and
 * labels imitate the iOS menus.
 */
import type { ReactNode } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';

/**
 * System fonts, so that the labels look like the menu items they refer to.
 */
const iosFont = '-apple-system, "SF Pro Text", "Helvetica Neue", sans-serif';

/**
 * Shared by both icons. The stroke width is left out because the shapes set their own, and
 * currentColor takes the blue of the circle around the icon.
 */
const iconFrame = {
  width: 28,
  height: 28,
  viewBox: '0 0 24 24',
  fill: 'none',
  stroke: 'currentColor',
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const;

/**
 * Drawn on a 24-unit grid at 28 px, so a stroke of 2.1 comes out about 2.45 px wide. Hidden from
 * screen readers, as the label beside it names the step.
 */
function IosShareIcon() {
  return (
    <svg aria-hidden="true" {...iconFrame} strokeWidth={2.1}>
      <path d="M12 3.25v10.5M7.75 7.5 12 3.25l4.25 4.25" />
      <path d="M5.5 11.25v7.1a1.9 1.9 0 0 0 1.9 1.9h9.2a1.9 1.9 0 0 0 1.9-1.9v-7.1" />
    </svg>
  );
}

function IosAddToHomeIcon() {
  return (
    <svg aria-hidden="true" {...iconFrame}>
      <rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4.25" strokeWidth={1.85} />
      <path d="M12 8.25v7.5M8.25 12h7.5" strokeWidth={2} />
    </svg>
  );
}

/**
 * Stands in the icon's place in the last step, with its own black instead of the circle's blue.
 */
function IosAddLabel() {
  return (
    <span dir="ltr" style={{ fontFamily: iosFont }} className="text-[15px] font-semibold text-black">
      Add
    </span>
  );
}

interface InstallGuideStepProps {
  /** As the browser names its menu item. */
  label: string;
  description: string;
  icon: ReactNode;
}

/**
 * The label is set left to right for its English text, which makes text-end the right edge, where
 * the Persian description below it starts.
 */
function InstallGuideStep({ label, description, icon }: InstallGuideStepProps) {
  return (
    <li className="flex items-center gap-4">
      <span className="grid size-12 shrink-0 place-items-center rounded-full bg-white text-[#0a7aff]">
        {icon}
      </span>
      <span className="min-w-0">
        <span dir="ltr" style={{ fontFamily: iosFont }} className="block text-end font-semibold text-white">
          {label}
        </span>
        <span className="text-sm text-white/75">{description}</span>
      </span>
    </li>
  );
}

export function InstallGuideSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  return (
    <BottomSheet isOpen={open} onClose={onClose} title="افزودن به صفحه اصلی" layer="question">
      <div dir="rtl" className="flex flex-col gap-5 px-5 pt-2 pb-6">
        <p className="leading-7 font-bold text-white">
          طبق مراحل زیر، وب‌اپلیکیشن را به صفحه اصلی موبایل خود اضافه کنید:
        </p>
        <ol className="flex flex-col gap-4">
          <InstallGuideStep
            label="Share"
            description="این گزینه را در مرورگر خود انتخاب کنید"
            icon={<IosShareIcon />}
          />
          <InstallGuideStep
            label="Add to Home Screen"
            description="در منوی باز شده این گزینه را انتخاب کنید"
            icon={<IosAddToHomeIcon />}
          />
          <InstallGuideStep
            label="Add"
            description="در مرحله بعدی روی این گزینه کلیک کنید"
            icon={<IosAddLabel />}
          />
        </ol>
        <Button3D text="متوجه شدم" color="green" width="100%" height="50px" onClick={onClose} />
      </div>
    </BottomSheet>
  );
}
