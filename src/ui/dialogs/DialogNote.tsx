/** One line in place of a dialog's content that is loading, missing or empty. */
export const DialogNote = ({ text }: { text: string }) => (
  <p className="py-10 text-center font-bold text-ink/70">{text}</p>
);
