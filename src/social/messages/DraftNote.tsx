interface DraftNoteProps {
  title: string;
  /** Text of the message that is being edited or answered. */
  preview: string;
  closeLabel: string;
  onClose: () => void;
}

/** Says above a composer to which message the typed text belongs. */
export const DraftNote = ({ title, preview, closeLabel, onClose }: DraftNoteProps) => (
  <div
    dir="rtl"
    className="mx-2 mt-2 flex items-center gap-2 rounded-2xl border-s-4 border-cyan-glow bg-night/55 py-1.5 ps-3 pe-1 text-white"
  >
    <div className="min-w-0 flex-1 text-sm">
      <p className="truncate font-extrabold text-cyan-100">{title}</p>
      <p dir="auto" className="line-clamp-2 text-right break-words opacity-90">
        {preview}
      </p>
    </div>
    <button
      type="button"
      aria-label={closeLabel}
      className="grid size-11 shrink-0 place-items-center text-2xl font-bold"
      // Keeps the phone's keyboard open.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClose}
    >
      ×
    </button>
  </div>
);
