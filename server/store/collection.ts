/** Common field of all records. */
export interface Stored {
  readonly id: string;
}

/** Keys under which an index finds a record; null leaves the record out of it. */
export type IndexKeys<T> = (record: T) => string | readonly string[] | null;

export interface Collection<T extends Stored, Index extends string = never> {
  readonly size: number;
  /** Grows with every write, so a list made from the records is up to date while it stays the same. */
  readonly revision: number;
  get(id: T['id']): Readonly<T> | undefined;
  /** Every record, oldest first. */
  all(): IterableIterator<Readonly<T>>;
  /** Records with this key, oldest first. */
  find(index: Index, key: string): Readonly<T>[];
  first(index: Index, key: string): Readonly<T> | undefined;
  last(index: Index, key: string): Readonly<T> | undefined;
  /** Every key of the index, with its records, oldest first. */
  groups(index: Index): Iterable<[key: string, records: Iterable<Readonly<T>>]>;
  /** Length of `find`'s result. */
  count(index: Index, key: string): number;
  /** Adds the record, or replaces the one with its id. */
  put(record: T): Readonly<T>;
  delete(id: T['id']): void;
  /** Loads changes that another process wrote to the file. */
  readAgain(): void;
}

/** One collection's rows in the database file. */
export interface Rows {
  readAll(): Iterable<string>;
  write(id: string, json: string): void;
  remove(id: string): void;
}

/** The part of a collection that a transaction needs. */
export interface Participant {
  save(): void;
  undo(): void;
  settle(): void;
}

/** The records with one key, oldest first. */
interface Place<T> {
  records: Map<string, T>;
  /** Null while unknown, as a map only finds its first entry quickly. */
  newest: T | null;
}

type Places<T> = Map<string, Place<T>>;

/**
 * `change` must run every write inside a transaction that ends with `save` and `settle`, or with `undo`, of each
 * participant that has joined it.
 */
export function createCollection<T extends Stored, Index extends string>(
  rows: Rows,
  change: (work: () => void) => void,
  join: (participant: Participant) => void,
  indexes: Record<Index, IndexKeys<T>>,
): Collection<T, Index> {
  const records = new Map<string, T>();
  const placesOf: Record<string, { keys: IndexKeys<T>; places: Places<T> }> = {};
  for (const name in indexes) placesOf[name] = { keys: indexes[name], places: new Map() };
  /** Records as they were before the running transaction; null for those that it added. */
  const before = new Map<string, T | null>();
  let revision = 0;

  const keysOf = (keys: IndexKeys<T>, record: T) => [keys(record) ?? []].flat();

  function leave(places: Places<T>, keys: readonly string[], id: string) {
    for (const key of keys) {
      const place = places.get(key);
      if (!place) continue;
      place.records.delete(id);
      if (place.newest?.id === id) place.newest = null;
      if (place.records.size === 0) places.delete(key);
    }
  }

  function enter(places: Places<T>, key: string, record: T) {
    const place = places.get(key);
    if (!place) {
      places.set(key, { records: new Map([[record.id, record]]), newest: record });
      return;
    }
    const { size } = place.records;
    place.records.set(record.id, record);
    // A record that replaces another one takes its place in the order.
    if (place.records.size > size || place.newest?.id === record.id) place.newest = record;
  }

  function newestOf(place: Place<T> | undefined): T | undefined {
    if (!place) return undefined;
    if (!place.newest) for (const record of place.records.values()) place.newest = record;
    return place.newest ?? undefined;
  }

  function insert(record: T) {
    const replaced = records.get(record.id);
    revision += 1;
    records.set(record.id, record);
    for (const { keys, places } of Object.values(placesOf)) {
      const wanted = keysOf(keys, record);
      if (replaced) {
        const left = keysOf(keys, replaced).filter((key) => !wanted.includes(key));
        leave(places, left, record.id);
      }
      for (const key of wanted) enter(places, key, record);
    }
  }

  function take(record: T) {
    revision += 1;
    records.delete(record.id);
    for (const { keys, places } of Object.values(placesOf)) leave(places, keysOf(keys, record), record.id);
  }

  function readBack() {
    records.clear();
    for (const { places } of Object.values(placesOf)) places.clear();
    for (const json of rows.readAll()) insert(JSON.parse(json));
  }

  function remember(id: string) {
    if (before.size === 0) join(participant);
    if (!before.has(id)) before.set(id, records.get(id) ?? null);
  }

  const participant: Participant = {
    save() {
      for (const [id, was] of before) {
        const record = records.get(id);
        if (record) rows.write(id, JSON.stringify(record));
        else if (was) rows.remove(id);
      }
    },
    undo() {
      const lost = [...before].some(([id, was]) => was && !records.has(id));
      // The order of the records is lost with a deletion, so they are read from the file again.
      if (lost) readBack();
      else
        for (const [id, was] of before) {
          const record = records.get(id);
          if (was) insert(was);
          else if (record) take(record);
        }
      before.clear();
    },
    settle: () => before.clear(),
  };

  const collection: Collection<T, Index> = {
    get size() {
      return records.size;
    },
    get revision() {
      return revision;
    },
    get: (id) => records.get(id),
    all: () => records.values(),
    find: (index, key) => [...(placesOf[index]?.places.get(key)?.records.values() ?? [])],
    *groups(index) {
      for (const [key, place] of placesOf[index]?.places ?? []) yield [key, place.records.values()];
    },
    first: (index, key) => placesOf[index]?.places.get(key)?.records.values().next().value,
    last: (index, key) => newestOf(placesOf[index]?.places.get(key)),
    count: (index, key) => placesOf[index]?.places.get(key)?.records.size ?? 0,
    put(record) {
      change(() => {
        remember(record.id);
        insert(record);
      });
      return record;
    },
    delete(id) {
      const record = records.get(id);
      if (!record) return;
      change(() => {
        remember(id);
        take(record);
      });
    },
    readAgain: readBack,
  };

  readBack();
  return collection;
}
