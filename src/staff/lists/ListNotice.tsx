/** Stands in place of a list that is loading or empty. */
export function ListNotice({ text }: { text: string }) {
  return (
    <p dir="auto" className="rounded-xl bg-white px-4 py-8 text-center font-bold text-ink/70">
      {text}
    </p>
  );
}

export function ErrorNotice({ text }: { text: string }) {
  return (
    <p
      role="alert"
      dir="auto"
      className="rounded-xl border border-[#f6b3bd] bg-[#fff0f2] px-4 py-3 text-center text-sm font-bold text-[#a3152f]"
    >
      {text}
    </p>
  );
}
