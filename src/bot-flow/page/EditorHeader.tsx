/*
 * Draws the bar above the editor: leaving, import and export, the panel switches for narrow
 * screens, the save state and the save button. The work on the document is done by the functions
 * in flowDocument, which the parent passes in; errors, warnings and the dirty flag are read
 * straight from the editor store. Saving is blocked while a load or save is running or the store
 * holds an error.
 */
import { useRef } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { joinClasses } from '#ui/joinClasses.ts';
import { PanelButton } from '../sides/PanelButton.tsx';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import type { FlowDocument } from './useFlowDocument.ts';

/**
 * The parent keeps which of these is open; the header only reports clicks.
 */
export type SidePanel = 'nodes' | 'boards';

interface EditorHeaderProps {
  /** Path of the panel that the user came from. */
  home: string;
  flowDocument: FlowDocument;
  /** The one that is open on a narrow screen. */
  openPanel: SidePanel | null;
  onTogglePanel: (panel: SidePanel) => void;
  onShowSchematic: () => void;
}

export function EditorHeader({
  home,
  flowDocument,
  openPanel,
  onTogglePanel,
  onShowSchematic,
}: EditorHeaderProps) {
  const { isLoading, isSaving, save, importFile, exportFile } = flowDocument;
  const navigate = useNavigate();
  // Refers to the hidden file input, which the import button clicks in place of the browser's own
  // control.
  const filePicker = useRef<HTMLInputElement>(null);
  // Selecting a boolean means the header is not drawn again when the number of errors merely goes
  // from 3 to 2.
  const hasErrors = useStore(flowEditorStore, ({ errors }) => errors.length > 0);
  // Builds a switch for one side panel. It disappears from the md width up, where both columns are
  // shown anyway.
  const panelButton = (panel: SidePanel, label: string) => (
    <PanelButton
      aria-expanded={openPanel === panel}
      className="md:hidden"
      onClick={() => onTogglePanel(panel)}
    >
      {label}
    </PanelButton>
  );

  return (
    <header className="flex flex-wrap items-center gap-1.5 border-white/10 border-b px-2 py-2 md:gap-2 md:px-3">
      <PanelButton onClick={() => navigate(home)}>بازگشت</PanelButton>
      <PanelButton onClick={onShowSchematic}>شماتیک رفتار ربات‌ها</PanelButton>
      <PanelButton disabled={isLoading} onClick={exportFile}>
        خروجی JSON
      </PanelButton>
      <PanelButton disabled={isLoading} onClick={() => filePicker.current?.click()}>
        ورود فایل
      </PanelButton>
      <input
        ref={filePicker}
        type="file"
        accept=".json,application/json"
        aria-label="فایل بورد"
        hidden
        onChange={({ target }) => {
          // The file must be taken before the value is cleared, as clearing empties the input's
          // file list. A cancelled choice gives no file and is skipped.
          const file = target.files?.[0];
          // Otherwise the same file could not be picked again.
          target.value = '';
          if (file) importFile(file);
        }}
      />
      {panelButton('nodes', 'نودها و تنظیمات')}
      {panelButton('boards', 'بوردها')}
      <SaveStatus error={flowDocument.error} />
      <PanelButton isMain disabled={isLoading || isSaving || hasErrors} onClick={save}>
        {isSaving ? 'در حال ذخیره...' : 'ذخیره'}
      </PanelButton>
    </header>
  );
}

/**
 * Sums up the document in one line, by rank: the error passed in, then validation errors, then
 * unsaved changes, then saved.
 */
function SaveStatus({ error }: { error: string | null }) {
  const isDirty = useStore(flowEditorStore, ({ dirty }) => dirty);
  const errorCount = useStore(flowEditorStore, ({ errors }) => errors.length);
  const warningCount = useStore(flowEditorStore, ({ warnings }) => warnings.length);
  // With 2 errors and unsaved changes, only the 2 errors are named.
  const state = errorCount > 0 ? `${errorCount} خطا` : isDirty ? 'ذخیره‌نشده' : 'ذخیره شده';
  // Warnings are added only when there are no validation errors: 0 errors and 3 warnings give the
  // state followed by 3 warnings.
  const warnings = warningCount > 0 && errorCount === 0 ? ` · ${warningCount} هشدار` : '';
  // Follows the same rank as the text, except that warnings alone do not change the colour.
  const color = error || errorCount > 0 ? 'text-red-400' : isDirty ? 'text-amber-300' : 'text-emerald-300';
  // A passed error replaces the state but not the warnings, which may still follow it.
  return (
    <p role="status" className={joinClasses('ms-auto min-w-0 font-bold text-xs md:text-sm', color)}>
      {(error ?? state) + warnings}
    </p>
  );
}
