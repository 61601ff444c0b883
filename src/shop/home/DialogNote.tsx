/** A message in place of a dialog's list. */
export function DialogNote({ text }: { text: string }) {
  return <p className="py-10 text-center font-bold text-ink/70">{text}</p>;
}
