/*
 * Turns a trigger into a button that opens and closes a menu of actions. The trigger's click and
 * the layer's `onClose` both end in `change`, which updates the own state and tells the caller.
 * The layer is mounted while the menu is open and measures the wrapping span to find its place.
 */
import {
  cloneElement,
  isValidElement,
  type MouseEvent,
  type ReactNode,
  useId,
  useRef,
  useState,
} from 'react';
import { playClickSound } from '../buttons/clickSound.ts';
import { DropdownMenuLayer } from './DropdownMenuLayer.tsx';

export interface DropdownMenuItem {
  /** Unique within the menu: it is also the React key. */
  label: string;
  onClick: () => void;
  variant?: 'danger' | 'default';
}

interface DropdownMenuProps {
  /**
   * An element is cloned with a click handler and ARIA attributes, so a component used here must
   * pass them on; other content is wrapped in a button.
   */
  trigger: ReactNode;
  items: readonly DropdownMenuItem[];
  align?: 'start' | 'end';
  /** When set, the caller controls whether the menu is open. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}

interface TriggerProps {
  onClick?: (event: MouseEvent<HTMLElement>) => void;
}

export function DropdownMenu({ trigger, items, align = 'end', open, onOpenChange }: DropdownMenuProps) {
  const menuId = useId();
  const anchor = useRef<HTMLSpanElement>(null);
  const [ownOpen, setOwnOpen] = useState(false);
  // A given `open` wins, even when false; then the menu changes when the caller updates that prop.
  const isOpen = open ?? ownOpen;

  const change = (next: boolean) => {
    setOwnOpen(next);
    onOpenChange?.(next);
  };
  const toggle = () => {
    playClickSound();
    change(!isOpen);
  };
  const marks = {
    'aria-expanded': isOpen,
    'aria-haspopup': 'menu',
    'aria-controls': menuId,
  } as const;

  return (
    <span ref={anchor} className="inline-flex">
      {isValidElement<TriggerProps>(trigger) ? (
        cloneElement(trigger, {
          ...marks,
          // The trigger's own handler runs first and is kept, since cloning replaces `onClick`.
          onClick: (event: MouseEvent<HTMLElement>) => {
            trigger.props.onClick?.(event);
            toggle();
          },
        })
      ) : (
        <button type="button" {...marks} onClick={toggle}>
          {trigger}
        </button>
      )}
      {isOpen && (
        <DropdownMenuLayer
          id={menuId}
          anchor={anchor}
          items={items}
          align={align}
          onClose={() => change(false)}
        />
      )}
    </span>
  );
}
