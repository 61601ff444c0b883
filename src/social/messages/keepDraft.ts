import type { StoreApi } from 'zustand/vanilla';

/** What this tab keeps of a chat. After an update the next version reads it. */
interface KeptDraft<State> {
  owner: string;
  draft: Partial<State>;
}

function readDraft<State>(key: string, owner: string): Partial<State> | null {
  try {
    const kept: KeptDraft<State> | null = JSON.parse(sessionStorage.getItem(key) ?? 'null');
    if (kept?.owner === owner) return kept.draft;
    sessionStorage.removeItem(key);
  } catch {
    // Without access to the storage, or with an invalid entry, the chat opens empty.
  }
  return null;
}

/**
 * Keeps what is typed into the chat of `store` until it is sent, also when the page is loaded anew. `draftOf` is null while
 * nothing is typed. Each slot has one draft, and forgets it when another owner opens it.
 */
export function keepDraft<State>(
  store: StoreApi<State>,
  slot: string,
  owner: string,
  draftOf: (state: State) => Partial<State> | null,
) {
  const key = `nuvaro:draft:${slot}`;
  const kept = readDraft<State>(key, owner);
  if (kept) store.setState(kept);

  let written = JSON.stringify(kept);
  // It ends with the store, not with the page: a message may be answered after its chat was closed.
  store.subscribe((state) => {
    const draft = draftOf(state);
    const text = JSON.stringify(draft);
    if (text === written) return;
    written = text;
    try {
      if (draft) sessionStorage.setItem(key, JSON.stringify({ owner, draft }));
      else sessionStorage.removeItem(key);
    } catch {
      // Storage is full or blocked: the text lasts until the page is closed.
    }
  });
}
