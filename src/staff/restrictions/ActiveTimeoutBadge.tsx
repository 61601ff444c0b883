/** Marks a user under a timeout in the corner of his avatar; the parent must be positioned. */
export function ActiveTimeoutBadge() {
  return (
    <span
      role="img"
      aria-label="تایم‌اوت فعال"
      title="تایم‌اوت فعال"
      className="absolute bottom-0 left-0 z-10 grid size-4.5 place-items-center rounded-md bg-ember ring-2 ring-white"
    >
      <svg viewBox="0 0 16 16" className="size-3" fill="#fff" aria-hidden="true">
        <path fillRule="evenodd" d="M8 1.5l7 12.5H1zM7.2 6h1.6v4H7.2zM7.2 11h1.6v1.6H7.2z" />
      </svg>
    </span>
  );
}
