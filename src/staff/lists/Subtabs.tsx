/*
 * Draws a row of buttons that switch between views. It keeps no state: a press plays the click
 * sound and reports the key, and the highlight moves only once the parent passes a new `current`.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { QuietButton } from './QuietButton.tsx';

/**
 * Keys must be unique, since they are React keys and pick the highlighted tab.
 */
interface SubtabsProps<Key extends string> {
  tabs: readonly { key: Key; label: string }[];
  current: Key;
  onChange: (tab: Key) => void;
}

/** The views of one tab of the panel. */
export function Subtabs<Key extends string>({ tabs, current, onChange }: SubtabsProps<Key>) {
  return (
    <div className="flex shrink-0 gap-1.5">
      {tabs.map(({ key, label }) => (
        <QuietButton
          key={key}
          isMain={key === current}
          aria-current={key === current ? 'page' : undefined}
          lang={/^[a-z]/i.test(label) ? 'en' : undefined}
          onClick={() => {
            playClickSound();
            // Pressing the current tab reports its key again.
            onChange(key);
          }}
        >
          {label}
        </QuietButton>
      ))}
    </div>
  );
}
