/*
 * Renders a button for each kind in paletteOrder, with two ways to create a node. A click adds it
 * through flowEditorStore at the middle of the visible canvas; a drag only attaches the kind to
 * the event, and the drop target has to do the rest. It must be rendered inside a React Flow
 * provider, which useReactFlow needs.
 */
import { useReactFlow } from '@xyflow/react';
import { nodeDescriptors } from '#rules/bot-flow/vocabulary.ts';
import type { FlowNodeKind } from '#rules/records/botFlow.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { nodeColors } from '../store/nodeColors.ts';
import { paletteOrder } from '../store/paletteKinds.ts';

/** Kinds of nodes to drag onto the canvas, or to place in its middle with a click. */
export function NodePalette() {
  const { screenToFlowPosition } = useReactFlow();

  function addInMiddle(kind: FlowNodeKind) {
    const canvas = document.querySelector('.react-flow')?.getBoundingClientRect();
    if (!canvas) return;
    // Screen coordinates: a canvas at x 300 that is 800 wide has its middle at 700.
    // screenToFlowPosition then accounts for pan and zoom.
    const middle = { x: canvas.x + canvas.width / 2, y: canvas.y + canvas.height / 2 };
    flowEditorStore.getState().addNode(kind, screenToFlowPosition(middle));
  }

  return (
    <section
      aria-labelledby="flow-palette"
      className="max-h-[45%] shrink-0 overflow-y-auto border-white/10 border-b p-3"
    >
      <h2 id="flow-palette" className="mb-2 font-bold">
        نودها
      </h2>
      <div className="grid grid-cols-2 gap-1.5">
        {paletteOrder.map((kind) => (
          <button
            key={kind}
            type="button"
            draggable
            title={nodeDescriptors[kind].description}
            className="flex min-h-9 cursor-grab! items-center gap-2 rounded-lg bg-white/8 px-2 py-1 text-start font-bold text-xs hover:bg-white/16"
            onClick={() => addInMiddle(kind)}
            onDragStart={({ dataTransfer }) => {
              // The drop target must read this same type to learn the kind.
              dataTransfer.setData('application/x-bot-node', kind);
              dataTransfer.effectAllowed = 'copy';
            }}
          >
            <span
              aria-hidden="true"
              style={{ background: nodeColors[kind].face }}
              className="size-2.5 shrink-0 rounded-full ring-1 ring-white/40"
            />
            {nodeDescriptors[kind].label}
          </button>
        ))}
      </div>
    </section>
  );
}
