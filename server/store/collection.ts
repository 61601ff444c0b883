/** Common field of all records. */
export interface Stored {
  readonly id: string;
}

/** Keys under which an index finds a record; null leaves the record out of it. */
export type IndexKeys<T> = (record: T) => string | readonly string[] | null;

export function listKeys<T>(keysOf: IndexKeys<T>, record: T): readonly string[] {
  const keys = keysOf(record) ?? [];
  return typeof keys === 'string' ? [keys] : keys;
}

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

/** The records with each key, oldest first. Most keys have only one: without a map of its own it takes half the memory. */
type Places<T> = Map<string, T | Map<string, T>>;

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
  const placesOf: Record<string, { keysOf: IndexKeys<T>; places: Places<T> }> = {};
  for (const name in indexes) placesOf[name] = { keysOf: indexes[name], places: new Map() };
  /** Records as they were before the running transaction; null for those that it added. */
  const before = new Map<string, T | null>();
  let revision = 0;

  function leave(places: Places<T>, keys: readonly string[], id: string) {
    for (const key of keys) {
      const place = places.get(key);
      if (place instanceof Map) place.delete(id);
      if (place instanceof Map ? place.size === 0 : place?.id === id) places.delete(key);
    }
  }

  /** A record that replaces another one takes its place in the order. */
  function enter(places: Places<T>, key: string, record: T) {
    const place = places.get(key);
    if (place instanceof Map) place.set(record.id, record);
    else if (!place || place.id === record.id) places.set(key, record);
    else places.set(key, new Map([place, record].map((one) => [one.id, one])));
  }

  function placeOf(index: Index, key: string): ReadonlyMap<string, T> {
    const place = placesOf[index]?.places.get(key);
    return place instanceof Map ? place : new Map(place && [[place.id, place]]);
  }

  function insert(record: T) {
    const replaced = records.get(record.id);
    revision += 1;
    records.set(record.id, record);
    for (const { keysOf, places } of Object.values(placesOf)) {
      const wanted = listKeys(keysOf, record);
      if (replaced) {
        const left = listKeys(keysOf, replaced).filter((key) => !wanted.includes(key));
        leave(places, left, record.id);
      }
      for (const key of wanted) enter(places, key, record);
    }
  }

  function take(record: T) {
    revision += 1;
    records.delete(record.id);
    for (const { keysOf, places } of Object.values(placesOf))
      leave(places, listKeys(keysOf, record), record.id);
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
    find: (index, key) => [...placeOf(index, key).values()],
    first: (index, key) => placeOf(index, key).values().next().value,
    last: (index, key) => [...placeOf(index, key).values()].at(-1),
    count: (index, key) => placeOf(index, key).size,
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
