/*
 * Draws the bar above the board: the title with its optional status and quality label on one side,
 * the menu button on the other. It holds no state; the parent supplies the finished menu items.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { DropdownMenu, type DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';

const menuIconUrl = mediaUrl('src/assets/kit/menu.svg');

interface MatchHeaderProps {
  title: string;
  /** Text above the title. */
  status: string | null;
  /** Graphics quality, beside the title. */
  qualityLabel: string | null;
  /**
   * Alternative text of the menu icon, the only name the button has for screen readers.
   */
  menuLabel: string;
  menuItems: readonly DropdownMenuItem[];
}

/**
 * The layout runs right to left, while the title takes its direction from its own text, so a Latin
 * name still reads correctly. Long titles are cut off.
 */
export function MatchHeader({ title, status, qualityLabel, menuLabel, menuItems }: MatchHeaderProps) {
  return (
    <header
      dir="rtl"
      className="relative z-20 flex shrink-0 items-center justify-between px-3 pt-[calc(env(safe-area-inset-top,0px)+4px)] pb-1 text-white"
    >
      <div className="min-w-0 [text-shadow:0_2px_3px_rgb(16_41_77/0.7)]">
        {status && <p className="text-xs font-bold opacity-85">{status}</p>}
        <h1 className="flex items-baseline gap-2 font-display text-xl leading-7">
          <span dir="auto" className="truncate">
            {title}
          </span>
          {qualityLabel && <span className="font-sans text-xs font-bold opacity-80">{qualityLabel}</span>}
        </h1>
      </div>
      <DropdownMenu
        trigger={<IconButton3D icon={menuIconUrl} iconAlt={menuLabel} size={40} color="blue" />}
        items={menuItems}
      />
    </header>
  );
}
