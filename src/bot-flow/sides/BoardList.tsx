/*
 * Lists the boards of the flow and lets the user switch, add and remove them. The component only
 * reads from flowEditorStore; clicks call the store's actions, and the changed state renders the
 * list again. Browser dialogs ask for the new name and confirm a removal.
 */
import { useStore } from 'zustand';
import type { FlowBoard } from '#rules/records/botFlow.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { PanelButton } from './PanelButton.tsx';

/**
 * Its nodes go too, hence the question. The store picks the next active board, and puts a main
 * board in place when the last one is removed.
 */
function removeBoard({ id, name }: FlowBoard) {
  if (confirm(`«${name}» و نودهای آن حذف شوند؟`)) flowEditorStore.getState().removeBoard(id);
}

function addBoard() {
  // Cancelling gives null and a name of spaces gives an empty string; both are falsy, so no board
  // is added.
  const name = prompt('نام بورد جدید')?.trim();
  if (name) flowEditorStore.getState().addBoard(name);
}

export function BoardList() {
  // Two selectors that return stored values: the list renders again when either changes, not at
  // each node edit.
  const boards = useStore(flowEditorStore, (editor) => editor.boards);
  const activeBoard = useStore(flowEditorStore, (editor) => editor.activeBoard);
  return (
    <nav aria-label="بوردها" className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto p-3">
      <h2 className="font-bold">بوردها</h2>
      {boards.map((board) => {
        const isActive = board.id === activeBoard;
        return (
          <div
            key={board.id}
            className={joinClasses(
              'flex items-center rounded-lg text-sm',
              isActive ? 'bg-sky-600/60' : 'bg-white/8 hover:bg-white/16',
            )}
          >
            <button
              type="button"
              aria-current={isActive ? 'true' : undefined}
              className="min-h-10 min-w-0 flex-1 truncate px-3 text-start font-bold"
              onClick={() => flowEditorStore.getState().switchBoard(board.id)}
            >
              {board.name}
            </button>
            <button
              type="button"
              aria-label={`حذف ${board.name}`}
              className="min-h-10 shrink-0 px-2.5 text-red-300 text-xs hover:text-red-200"
              onClick={() => removeBoard(board)}
            >
              حذف
            </button>
          </div>
        );
      })}
      <PanelButton onClick={addBoard}>بورد جدید</PanelButton>
    </nav>
  );
}
