/*
 * Finds nodes of the active board by text and brings a chosen one into view. NodeSearch holds the
 * toggle and mounts SearchForm only while open, so each opening starts with an empty query. The
 * form takes nodes from flowEditorStore, filters them with findNodes at every render, and shows a
 * hit by selecting it in the store and moving the React Flow viewport to it.
 */
import { useReactFlow } from '@xyflow/react';
import { useRef, useState } from 'react';
import { useStore } from 'zustand';
import { normalizeSearchText } from '#rules/bot-flow/searchText.ts';
import { faNumberFormat } from '#ui/text/format.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { findNodes } from './findNodes.ts';

/** Lies over the canvas; the classes keep its touches and wheel turns from moving the canvas. */
export function NodeSearch() {
  const [isOpen, setOpen] = useState(false);
  const toggle = useRef<HTMLButtonElement>(null);
  // Focus returns to the toggle because the focused field is about to be unmounted, which would
  // leave keyboard users without a place.
  const close = () => {
    setOpen(false);
    toggle.current?.focus();
  };
  return (
    <div
      dir="rtl"
      className="nodrag nopan nowheel pointer-events-none absolute inset-x-3 top-3 z-10 flex flex-col items-start gap-2 text-white"
    >
      <button
        ref={toggle}
        type="button"
        aria-expanded={isOpen}
        className="pointer-events-auto flex min-h-10 items-center gap-2 rounded-lg border border-white/15 bg-[#1f2430] px-3 font-bold text-sm shadow-lg hover:bg-[#2b3140]"
        onClick={() => setOpen(!isOpen)}
      >
        <svg viewBox="0 0 20 20" aria-hidden="true" className="size-4 fill-none stroke-2 stroke-current">
          <circle cx="8.5" cy="8.5" r="5.5" />
          <path d="m13 13 4.5 4.5" strokeLinecap="round" />
        </svg>
        جست‌وجو در بورد
      </button>
      {isOpen && <SearchForm onClose={close} />}
    </div>
  );
}

function SearchForm({ onClose }: { onClose: () => void }) {
  const [query, setQuery] = useState('');
  // The selector returns the stored list and the filtering is done below: a filter inside the
  // selector would build a new array at each call, which useStore takes for a change.
  const nodes = useStore(flowEditorStore, (editor) => editor.nodes);
  const activeBoard = useStore(flowEditorStore, (editor) => editor.activeBoard);
  const { fitView } = useReactFlow();
  // Only the active board is searched, as a node of another board could not be shown on this
  // canvas. A blank query finds nothing.
  const found = findNodes(
    nodes.filter(({ boardId }) => boardId === activeBoard),
    query,
  );

  // The selection marks the node and fitView centres it. Without maxZoom a single small node could
  // be enlarged to fill the canvas.
  function show(id: string) {
    flowEditorStore.getState().selectNodeIds([id]);
    fitView({ nodes: [{ id }], maxZoom: 1.2, duration: 250 });
  }

  return (
    <search className="pointer-events-auto w-72 max-w-full rounded-xl border border-white/15 bg-[#1f2430] p-2 shadow-xl">
      <form
        onSubmit={(event) => {
          // Keeps the browser from submitting the form and reloading the page. Enter then shows
          // the first hit, if there is one.
          event.preventDefault();
          if (found[0]) show(found[0].id);
        }}
        onKeyDown={(event) => {
          // Listens on the form, so Escape works from the field and from the results alike.
          // Stopping it keeps React handlers further up from acting on the same key.
          if (event.key !== 'Escape') return;
          event.stopPropagation();
          onClose();
        }}
      >
        <input
          // biome-ignore lint/a11y/noAutofocus: the user has just opened the search.
          autoFocus
          type="search"
          aria-label="نام یا متن نود"
          placeholder="نام یا متن نود"
          value={query}
          onChange={({ target }) => setQuery(target.value)}
          className="min-h-10 w-full rounded-lg bg-white/10 px-3 text-base placeholder:text-white/45 md:text-sm"
        />
        {normalizeSearchText(query) && (
          <p role="status" className="px-1 py-2 text-white/70 text-xs">
            {found.length > 0 ? `${faNumberFormat.format(found.length)} نود` : 'نودی پیدا نشد'}
          </p>
        )}
        <ul className="max-h-[min(256px,40vh)] overflow-y-auto">
          {found.map(({ id, label, preview }) => (
            <li key={id}>
              <button
                type="button"
                className="w-full rounded-lg px-2 py-1.5 text-start text-sm hover:bg-white/10"
                onClick={() => show(id)}
              >
                <b>{label}</b>
                {preview && <span className="block truncate text-white/70 text-xs">{preview}</span>}
              </button>
            </li>
          ))}
        </ul>
      </form>
    </search>
  );
}
