/*
 * Draws the canvas cards of two kinds of text node and lets their text be edited in place. Each
 * textarea is controlled by the node's data: a change goes to updateNodeData in the store under
 * the node's id, and the card shows whatever then arrives as data. No draft is kept here.
 */
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { card } from './card.ts';
import { FlowNodeCard } from './FlowNodeCard.tsx';

/**
 * Used by both the hidden copy and the textarea, so an empty node gets the size of the words it
 * shows.
 */
const placeholder = 'متن…';

/** The text area lies over an invisible copy of its text, which gives both their size. */
export const SayNodeCard = card<'action.say'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="action.say" selected={selected} title="print" split>
    <div className="relative">
      <div dir="auto" aria-hidden className="invisible whitespace-pre-wrap wrap-anywhere">
        {data.text || placeholder}
        {'\u200b'}
      </div>
      <textarea
        dir="auto"
        rows={1}
        aria-label="متن نود بگو"
        placeholder={placeholder}
        value={data.text}
        onChange={({ target }) => flowEditorStore.getState().updateNodeData(id, { text: target.value })}
        className="nodrag nopan absolute inset-0 resize-none overflow-hidden border-0 bg-transparent p-0 text-start whitespace-pre-wrap wrap-anywhere text-inherit outline-none placeholder:text-white/60"
      />
    </div>
  </FlowNodeCard>
));

/**
 * Rows follow the number of texts within 2 to 4: one text gives 2, three give 3, nine give 4.
 * Blank lines stay as empty entries, so joining gives back exactly what was typed, and an emptied
 * field stores [''].
 */
export const LegacyRandomNodeCard = card<'action.random'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="action.random" selected={selected}>
    <textarea
      dir="auto"
      rows={Math.min(4, Math.max(2, data.texts.length))}
      aria-label="متن‌های تصادفی"
      placeholder="هر خط یک متن"
      value={data.texts.join('\n')}
      onChange={({ target }) =>
        flowEditorStore.getState().updateNodeData(id, { texts: target.value.split('\n') })
      }
      className="nodrag nopan nowheel block w-full resize-none border-0 bg-transparent p-0 text-center outline-none placeholder:text-white/60"
    />
  </FlowNodeCard>
));
