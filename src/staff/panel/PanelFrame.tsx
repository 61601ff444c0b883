/*
 * Draws a scrolling row of tab buttons above whatever children the panel passes in. The frame
 * keeps no choice of its own: a click plays a sound and reports the key through onChange, and the
 * caller must pass it back as current before the highlight moves. The button that becomes current
 * then scrolls itself into view.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { joinClasses } from '#ui/joinClasses.ts';

/**
 * Key ties the tabs, the dots and the callback to one union, so a panel receives its own tab keys
 * in onChange and not plain strings.
 */
interface PanelFrameProps<Key extends string> {
  tabs: readonly { key: Key; label: string }[];
  /** Tabs with a red dot, and what it means. */
  dots?: Partial<Record<Key, string>>;
  /**
   * Compared with each tab's key; the keys must be unique, as they also serve as React keys.
   */
  current: Key;
  onChange: (tab: Key) => void;
  children: ReactNode;
}

/** The staff's light desk: a row of tabs above the current one. */
export function PanelFrame<Key extends string>({
  tabs,
  dots,
  current,
  onChange,
  children,
}: PanelFrameProps<Key>) {
  return (
    <section
      dir="rtl"
      className="m-2 flex min-h-0 flex-1 flex-col overflow-clip rounded-2xl bg-[#e9eff7] shadow-[0_4px_18px_rgb(16_41_77/35%)]"
    >
      <nav className="flex shrink-0 gap-1.5 overflow-x-auto overscroll-contain rounded-t-2xl border-b border-ink/10 bg-white p-2 [scrollbar-width:none]">
        {tabs.map((tab) => (
          <TabButton
            key={tab.key}
            label={tab.label}
            dot={dots?.[tab.key]}
            isCurrent={tab.key === current}
            onClick={() => onChange(tab.key)}
          />
        ))}
      </nav>
      <div className="flex min-h-0 flex-1 flex-col gap-2 p-2">{children}</div>
    </section>
  );
}

interface TabButtonProps {
  label: string;
  /** Accessible label of a red dot; without it there is none. */
  dot?: string;
  isCurrent: boolean;
  onClick: () => void;
}

function TabButton({ label, dot, isCurrent, onClick }: TabButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  // Runs on mount and when isCurrent changes. A button half hidden at the edge of the row, or a
  // stored tab far along it, is thus brought to the middle, while block 'nearest' moves the page
  // vertically no more than needed.
  useEffect(() => {
    if (isCurrent) button.current?.scrollIntoView({ block: 'nearest', inline: 'center' });
  }, [isCurrent]);
  // A label that starts with a Latin letter, such as "Rooms", is marked as English for screen
  // readers; a Persian one inherits the page's language.
  return (
    <button
      ref={button}
      type="button"
      aria-current={isCurrent ? 'page' : undefined}
      className={joinClasses(
        'relative h-10 shrink-0 rounded-xl px-3.5 text-sm font-bold whitespace-nowrap transition-colors',
        isCurrent ? 'bg-ink text-white' : 'bg-[#e9eff7] text-ink active:bg-[#d5dfec]',
      )}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <bdi lang={/^[a-z]/i.test(label) ? 'en' : undefined}>{label}</bdi>
      {dot && (
        <span
          role="img"
          aria-label={dot}
          className="absolute top-1 left-1 size-2.5 rounded-full bg-coral ring-2 ring-white"
        />
      )}
    </button>
  );
}
