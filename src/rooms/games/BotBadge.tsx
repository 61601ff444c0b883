/** Marks a bot in the corner of its avatar; the parent must be positioned. */
export function BotBadge() {
  return (
    <span
      role="img"
      aria-label="ربات"
      title="ربات"
      className="absolute bottom-0 left-0 z-10 grid size-4 place-items-center rounded-[5px] bg-night ring-1 ring-white"
    >
      <svg viewBox="0 0 16 16" className="size-3" fill="none" stroke="#fff" aria-hidden="true">
        <path d="M8 1.5v2.5" strokeWidth="1.6" strokeLinecap="round" />
        <rect x="2.5" y="4.5" width="11" height="8.5" rx="2.5" strokeWidth="1.6" />
        <path d="M6 8v1.2M10 8v1.2" strokeWidth="1.9" strokeLinecap="round" />
      </svg>
    </span>
  );
}
