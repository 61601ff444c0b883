/*
 * Shows the side panel that edits whatever is selected on the canvas. The node is looked up in the
 * editor store by selectedId, its kind picks a form from nodeFields, and each change goes back to
 * the store as a partial update. Without a usable node the switch for the whole board is shown
 * instead.
 */
import type { ComponentType } from 'react';
import { useStore } from 'zustand';
import { isKnownNodeKind } from '#rules/bot-flow/nodes.ts';
import { nodeDescriptors } from '#rules/bot-flow/vocabulary.ts';
import type { FlowNode } from '#rules/records/botFlow.ts';
import type { CanvasNode } from '../store/canvasElements.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { Check, Hint } from './fields.tsx';
import { nodeFields } from './nodeFields.tsx';

/** Edits the selected node, or the document's settings when none is selected. */
export function NodeInspector() {
  // Gives undefined when nothing is selected or the id is no longer among the nodes.
  const node = useStore(flowEditorStore, ({ nodes, selectedId }) =>
    nodes.find(({ id }) => id === selectedId),
  );
  // The kind check keeps unknown kinds out of NodePanel, which reads nodeDescriptors without a
  // fallback. The key remounts the panel for another node, so local state such as an open game
  // list does not carry over.
  return (
    <section aria-label="تنظیمات" className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto p-3">
      {node && isKnownNodeKind(node.type) ? <NodePanel key={node.id} node={node} /> : <BoardPanel />}
    </section>
  );
}

function BoardPanel() {
  const isEnabled = useStore(flowEditorStore, ({ settings }) => settings.enabled);
  return (
    <>
      <h2 className="font-bold">تنظیمات بورد</h2>
      <Check
        label="فعال بودن بورد"
        checked={isEnabled}
        onChange={(enabled) => flowEditorStore.getState().setSettings({ enabled })}
      />
      <Hint>یک نود را انتخاب کن تا جزئیاتش اینجا ویرایش شود. Delete نود یا یال را حذف می‌کند.</Hint>
    </>
  );
}

/**
 * The kind is known only at run time, so TypeScript cannot match a form to its data. This wider
 * type is used in a cast, and correctness then rests on the pairing in nodeFields.
 */
type AnyFields = ComponentType<{
  data: FlowNode['data'];
  onChange: (part: Partial<FlowNode['data']>) => void;
}>;

function NodePanel({ node: { id, type, data } }: { node: CanvasNode }) {
  // Selects the count and not the filtered array, which would be a new value at every store
  // change.
  const selectedCount = useStore(
    flowEditorStore,
    ({ nodes }) => nodes.filter(({ selected }) => selected).length,
  );
  // The table pairs each kind with the editor of its data.
  const Fields = nodeFields[type] as AnyFields | undefined;
  return (
    <>
      <div>
        <h2 className="font-bold">{nodeDescriptors[type].label}</h2>
        <Hint>{nodeDescriptors[type].description}</Hint>
      </div>
      {selectedCount > 1 && (
        <p className="rounded-lg bg-sky-500/20 p-2 text-sky-100 text-xs">
          {selectedCount} نود انتخاب شده — Ctrl+C کپی، Delete حذف همه
        </p>
      )}
      {Fields && (
        <Fields data={data} onChange={(part) => flowEditorStore.getState().updateNodeData(id, part)} />
      )}
      <button
        type="button"
        className="mt-auto min-h-10 shrink-0 rounded-lg bg-red-600/80 font-bold text-sm hover:bg-red-600"
        onClick={() => flowEditorStore.getState().deleteById(id, 'node')}
      >
        حذف نود
      </button>
    </>
  );
}
