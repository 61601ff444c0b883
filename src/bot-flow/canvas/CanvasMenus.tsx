/*
 * Turns right clicks into a menu and keeps the editor's keys working. `useRightButton` reports
 * clicks on the empty pane and tracks the pointer, whose last place also serves as the paste point
 * of `useEditorKeys`. The menu itself is drawn from the store's `contextMenu`, which the canvas's
 * node and edge handlers fill too. Both hooks run before the early return, so they work while no
 * menu is open.
 */
import { useOptionsStore, useReactFlow } from '@xyflow/react';
import { useStore } from 'zustand';
import { joinClasses } from '#ui/joinClasses.ts';
import type { FlowContextMenu } from '../store/editorState.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { MenuLayer } from './MenuLayer.tsx';
import { openPaneAddMenu } from './openPaneAddMenu.ts';
import { useEditorKeys } from './useEditorKeys.ts';
import { useRightButton } from './useRightButton.ts';

interface MenuEntry {
  label: string;
  isDanger?: boolean;
  isDisabled?: boolean;
  onClick: () => void;
}

/**
 * The menus of a node and of a selection share the last three entries, which act on whatever is
 * selected. A node must therefore be selected before its menu opens.
 */
function entriesOf(
  { kind, id = '', x, y, flowX = 0, flowY = 0 }: FlowContextMenu,
  canPaste: boolean,
): MenuEntry[] {
  const store = flowEditorStore.getState();
  if (kind === 'pane')
    return [
      {
        label: 'چسباندن',
        isDisabled: !canPaste,
        onClick: () => store.pasteClipboard({ x: flowX, y: flowY }),
      },
      { label: 'افزودن نود', onClick: () => openPaneAddMenu(x, y) },
    ];
  if (kind === 'edge') return [{ label: 'حذف', isDanger: true, onClick: () => store.deleteById(id, 'edge') }];
  return [
    { label: 'کپی', onClick: store.copySelection },
    { label: 'تکثیر', onClick: store.duplicateSelection },
    { label: 'حذف', isDanger: true, onClick: store.deleteSelection },
  ];
}

/** The right-click menu and the editor's keys. */
export function CanvasMenus() {
  const menu = useStore(flowEditorStore, ({ contextMenu }) => contextMenu);
  // Reduced to a boolean, so that copying over a filled clipboard doesn't render this again.
  const canPaste = useStore(flowEditorStore, ({ clipboard }) => clipboard !== null);
  const canvas = useOptionsStore(({ domNode }) => domNode);
  const { screenToFlowPosition } = useReactFlow();

  const pointer = useRightButton(canvas, ({ x, y }) => {
    const { nodes, openContextMenu } = flowEditorStore.getState();
    // Converted at the click, so a later paste lands there even if the view has moved meanwhile.
    const flow = screenToFlowPosition({ x, y });
    // One selected node still gives the pane's menu; from two on, the click is meant for the
    // selection.
    const hasSelection = nodes.filter(({ selected }) => selected).length > 1;
    openContextMenu(
      hasSelection ? { kind: 'selection', x, y } : { kind: 'pane', x, y, flowX: flow.x, flowY: flow.y },
    );
  });
  // The pointer is null until it first moves, and pasting then falls back to the flow's origin.
  // The conversion waits for the key, so it uses the current pan and zoom.
  useEditorKeys(() => (pointer.current ? screenToFlowPosition(pointer.current) : { x: 0, y: 0 }));

  if (!menu) return null;
  const { closeContextMenu } = flowEditorStore.getState();
  return (
    <MenuLayer
      label="کارهای بوم"
      onClose={closeContextMenu}
      className="min-w-40 py-1"
      style={{
        left: Math.min(menu.x, window.innerWidth - 168),
        top: Math.min(menu.y, window.innerHeight - 108),
      }}
    >
      {entriesOf(menu, canPaste).map(({ label, isDanger, isDisabled, onClick }) => (
        <button
          key={label}
          type="button"
          role="menuitem"
          disabled={isDisabled}
          className={joinClasses('flow-menu-entry text-sm font-bold', isDanger && 'text-red-300')}
          onClick={() => {
            closeContextMenu();
            onClick();
          }}
        >
          {label}
        </button>
      ))}
    </MenuLayer>
  );
}
