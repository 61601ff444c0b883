import type { Participant, Stored } from './collection.ts';

/** Records that stay in the file and are read only when somebody asks for them. */
export interface Archive<T extends Stored> {
  get(id: T['id']): T | undefined;
  put(record: T): void;
  delete(id: T['id']): void;
}

/** One archive's rows in the database file. */
export interface ArchiveRows {
  read(id: string): string | undefined;
  write(id: string, json: string): void;
  remove(id: string): void;
}

/** `change` and `join` as for a collection. */
export function createArchive<T extends Stored>(
  rows: ArchiveRows,
  change: (work: () => void) => void,
  join: (participant: Participant) => void,
): Archive<T> {
  /** What the running transaction writes; null removes a record. */
  const written = new Map<string, T | null>();
  const participant: Participant = {
    save() {
      for (const [id, record] of written) {
        if (record) rows.write(id, JSON.stringify(record));
        else rows.remove(id);
      }
    },
    undo: () => written.clear(),
    settle: () => written.clear(),
  };
  const write = (id: string, record: T | null) =>
    change(() => {
      join(participant);
      written.set(id, record);
    });
  return {
    get(id) {
      const record = written.get(id);
      if (record !== undefined) return record ?? undefined;
      const json = rows.read(id);
      return json === undefined ? undefined : JSON.parse(json);
    },
    put: (record) => write(record.id, record),
    delete: (id) => write(id, null),
  };
}
