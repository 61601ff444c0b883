/**
 * Keeps the values of the keys that were used last, for keys of which clients can invent any number.
 *
 *     const pages = createLatest<Buffer>(4);
 *     const page = pages.read(request.host, () => writePage(request.host));
 */
export function createLatest<Value extends object>(most: number) {
  const values = new Map<string, Value>();
  return {
    /** Calls `make` when the key has no value, or none any more. */
    read(key: string, make: () => Value): Value {
      const value = values.get(key) ?? make();
      values.delete(key);
      values.set(key, value);
      const [oldest] = values.keys();
      if (values.size > most && oldest !== undefined) values.delete(oldest);
      return value;
    },
  };
}

export type Latest<Value extends object> = ReturnType<typeof createLatest<Value>>;
