/*
 * Draws the menu that adds a node, while the store holds an `addMenu`. The menu's source decides
 * both what is offered and where the node goes: with a source, the kinds that accept an input,
 * placed beside it; without one, the whole palette, placed at the opening point. The pick goes to
 * the store's `addNode`, along with the output to connect from.
 */
import { useReactFlow } from '@xyflow/react';
import { useStore } from 'zustand';
import { hasInput } from '#rules/bot-flow/nodes.ts';
import { nodeDescriptors } from '#rules/bot-flow/vocabulary.ts';
import type { FlowHandle, FlowNodeKind } from '#rules/records/botFlow.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { nodeColors } from '../store/nodeColors.ts';
import { paletteKinds, paletteOrder } from '../store/paletteKinds.ts';
import { MenuLayer } from './MenuLayer.tsx';

/**
 * A kind without an input can't be the target of an edge, so it isn't offered after another node.
 */
const followingKinds = paletteKinds(false).filter(hasInput);

/** From a node to the next one, so that the two nodes of a condition don't cover each other. */
const nextNodeOffsets: Record<FlowHandle, { x: number; y: number }> = {
  out: { x: 280, y: 0 },
  yes: { x: 280, y: -30 },
  no: { x: 280, y: 90 },
  random: { x: 280, y: 0 },
};

export function AddNodeMenu() {
  const menu = useStore(flowEditorStore, ({ addMenu }) => addMenu);
  const { screenToFlowPosition } = useReactFlow();
  if (!menu) return null;
  const { sourceId, sourceHandle, x, y, triggersOnly } = menu;

  function pick(kind: FlowNodeKind) {
    // Read at the click, so the open menu doesn't render again whenever a node changes.
    const { nodes, addNode } = flowEditorStore.getState();
    const source = nodes.find(({ id }) => id === sourceId);
    // A source at (100, 100) puts its "yes" node at (380, 70) and its "no" node at (380, 190).
    const offset = nextNodeOffsets[sourceHandle];
    // The targets of "random" fan out: each stays where the drag was released.
    const point =
      source && sourceHandle !== 'random'
        ? { x: source.position.x + offset.x, y: source.position.y + offset.y }
        : screenToFlowPosition({ x, y });
    addNode(kind, point, sourceId === null ? undefined : { sourceId, handle: sourceHandle });
  }

  const title = triggersOnly ? 'افزودن نود' : 'افزودن نود بعدی';
  // Leaves 320 pixels below the menu's top edge. In a window 800 high, a click at y 700 gives a
  // top of 480 and a height of at most 312, the smaller of 560 and 800 - 480 - 8.
  const top = Math.min(y, window.innerHeight - 320);
  return (
    <MenuLayer
      label={title}
      isDimmed
      onClose={flowEditorStore.getState().closeAddMenu}
      className="w-56 overflow-y-auto overscroll-contain pb-1"
      style={{
        left: Math.min(x, window.innerWidth - 240),
        top,
        maxHeight: Math.min(window.innerHeight * 0.7, window.innerHeight - top - 8),
      }}
    >
      <div className="sticky top-0 bg-[#1f2430] px-3 py-2 text-xs font-black text-white/70">{title}</div>
      {(sourceId === null ? paletteOrder : followingKinds).map((kind) => (
        <button
          key={kind}
          type="button"
          role="menuitem"
          className="flow-menu-entry"
          onClick={() => pick(kind)}
        >
          <span
            className="size-3 shrink-0 rounded-full ring-1 ring-white/40"
            style={{ backgroundColor: nodeColors[kind].face }}
          />
          <span className="min-w-0 flex-1">
            <span className="block text-sm leading-5 font-bold">{nodeDescriptors[kind].label}</span>
            <span dir="auto" className="block truncate text-right text-[11px] leading-4 text-white/60">
              {nodeDescriptors[kind].description}
            </span>
          </span>
        </button>
      ))}
    </MenuLayer>
  );
}
