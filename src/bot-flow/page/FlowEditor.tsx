/*
 * Lays out the whole flow editor as a layer over the page: header, notices, and the canvas between
 * two side columns. useFlowDocument supplies loading, saving and files, while the board itself
 * lives in flowEditorStore, which the parts share. Until loading ends, a text replaces the canvas
 * and columns, and the notices stay hidden, so nothing from an earlier board shows through.
 */
import { ReactFlowProvider } from '@xyflow/react';
import { type ReactNode, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from 'zustand';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import { FlowCanvas } from '../canvas/FlowCanvas.tsx';
import { NodeInspector } from '../inspector/NodeInspector.tsx';
import { BoardList } from '../sides/BoardList.tsx';
import { NodePalette } from '../sides/NodePalette.tsx';
import { NodeSearch } from '../sides/NodeSearch.tsx';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { EditorHeader, type SidePanel } from './EditorHeader.tsx';
import { SchematicDialog, type SchematicHandle } from './SchematicDialog.tsx';
import { useFlowDocument } from './useFlowDocument.ts';
import { useLeaveGuard } from './useLeaveGuard.ts';

interface FlowEditorProps {
  /** Path of the panel that the user came from. */
  home: string;
}

export function FlowEditor({ home }: FlowEditorProps) {
  // Called once here and handed down to the header, so that both use the same loading state.
  const flowDocument = useFlowDocument();
  const { isLoading } = flowDocument;
  // One value serves both panels, so opening one on a narrow screen closes the other, and a second
  // click on the same switch sets it back to null.
  const [openPanel, setOpenPanel] = useState<SidePanel | null>(null);
  // Lets the header's button open the dialog through showModal without any open state here.
  const schematic = useRef<SchematicHandle>(null);
  const isEnabled = useStore(flowEditorStore, ({ settings }) => settings.enabled);
  // Selects just the message of the first error, as a string, so the editor is redrawn only when
  // that text changes; undefined hides the notice.
  const firstError = useStore(flowEditorStore, ({ errors }) => errors[0]?.message);
  // Used as the key of ReactFlowProvider: changing the board remounts the canvas and both columns,
  // so React Flow's inner state, such as the viewport, starts afresh and fitView applies again.
  const activeBoard = useStore(flowEditorStore, (editor) => editor.activeBoard);
  // While it loads, the store still holds what an earlier visit left there.
  useLeaveGuard(() => !isLoading && flowEditorStore.getState().dirty);

  // Rendering into the body takes the fixed layer out of its ancestors, whose overflow, transform
  // or stacking could otherwise clip or cover it. The provider encloses the side columns as well
  // as the canvas, because React Flow's hooks work only beneath it. The dialog stands outside the
  // loading branch, so its ref is there for the header's button even while the board loads.
  return createPortal(
    <div
      lang="fa"
      dir="rtl"
      style={{ zIndex: layerIndex('frame') }}
      className="fixed inset-0 flex flex-col bg-[#1f2430] pt-[env(safe-area-inset-top)] pb-(--app-pwa-bottom-inset) text-white [scrollbar-color:#475569_transparent]"
    >
      <EditorHeader
        home={home}
        flowDocument={flowDocument}
        openPanel={openPanel}
        onTogglePanel={(panel) => setOpenPanel(openPanel === panel ? null : panel)}
        onShowSchematic={() => schematic.current?.showModal()}
      />
      {!isLoading && !isEnabled && (
        <p className="bg-amber-400/15 px-4 py-2 text-amber-200 text-sm">
          بورد خاموش است. پاسخ‌ها با پرامپت کلی پنل AI ساخته می‌شوند. برای روشن کردن بورد، در تنظیمات سمت راست
          «فعال بودن بورد» را تیک بزن و ذخیره کن.
        </p>
      )}
      {!isLoading && firstError && (
        <p role="alert" className="bg-red-500/15 px-4 py-2 text-red-300 text-sm">
          {firstError}
        </p>
      )}
      {isLoading ? (
        <p className="m-auto font-bold text-white/70">در حال بارگذاری بورد...</p>
      ) : (
        <ReactFlowProvider key={activeBoard} fitView>
          <div className="relative flex min-h-0 flex-1">
            <SideColumn isOpen={openPanel === 'nodes'} className="start-0 w-72 border-e lg:w-80">
              <NodePalette />
              <NodeInspector />
            </SideColumn>
            <div className="relative min-w-0 flex-1">
              <FlowCanvas>
                <NodeSearch />
              </FlowCanvas>
            </div>
            <SideColumn isOpen={openPanel === 'boards'} className="end-0 w-48 border-s lg:w-56">
              <BoardList />
            </SideColumn>
          </div>
        </ReactFlowProvider>
      )}
      <SchematicDialog dialogRef={schematic} />
    </div>,
    document.body,
  );
}

interface SideColumnProps {
  /** On a narrow screen, where the column lies over the canvas. */
  isOpen: boolean;
  /**
   * Gives the side, width and border. The start-0 and end-0 offsets matter only on narrow screens,
   * where the column is positioned absolutely.
   */
  className: string;
  children: ReactNode;
}

/**
 * A closed column is hidden by a class and not unmounted, so its contents keep their state between
 * openings. From the md width up, isOpen has no effect and the column takes its place in the row
 * beside the canvas.
 */
const SideColumn = ({ isOpen, className, children }: SideColumnProps) => (
  <aside
    className={joinClasses(
      'flex shrink-0 flex-col border-white/10 bg-[#1f2430] max-md:absolute max-md:inset-y-0 max-md:z-10 max-md:max-w-[85%] max-md:shadow-2xl',
      !isOpen && 'max-md:hidden',
      className,
    )}
  >
    {children}
  </aside>
);
