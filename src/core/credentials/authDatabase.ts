/*
 * Keeps the sign-in values in one IndexedDB object store, each under its own fixed key. Every
 * read, write or deletion opens the database, runs one transaction and closes the database again,
 * so no connection is held between calls. Failures leave runTransaction as a DeviceAuthError,
 * whose kind is the caller's assumption when the error itself does not tell more.
 */
import { credentialError, toDeviceAuthError } from './deviceAuthError.ts';

type AuthKey = 'deviceKeyPair' | 'authToken' | 'adminAuthBackup';

const storeName = 'keyval';

export async function openAuthDatabase(): Promise<IDBDatabase> {
  if (!globalThis.indexedDB) throw credentialError('storage_unavailable');
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('nuvaro-auth', 1);
    // Runs only when the database does not exist yet or has a lower version; an object store can
    // be created nowhere else.
    opening.onupgradeneeded = () => {
      if (!opening.result.objectStoreNames.contains(storeName)) opening.result.createObjectStore(storeName);
    };
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error ?? new Error('Failed to open auth database'));
  });
}

async function runTransaction<Value>(
  mode: IDBTransactionMode,
  failureText: string,
  assumedFailure: 'storage_full' | 'storage_unavailable',
  ask: (store: IDBObjectStore) => IDBRequest<Value>,
): Promise<Value> {
  // Outside the try block below, as there is nothing to close when opening fails.
  const database = await openAuthDatabase().catch(async (error: unknown) => {
    throw await toDeviceAuthError(error, 'storage_unavailable');
  });
  try {
    return await new Promise<Value>((resolve, reject) => {
      const transaction = database.transaction(storeName, mode);
      const request = ask(transaction.objectStore(storeName));
      // While a request's error event is handled, transaction.error is still null, so the
      // request's own error is the next choice.
      const fail = () => reject(transaction.error ?? request.error ?? new Error(failureText));
      // Waits for the whole transaction: a write whose request succeeded can still fail when it is
      // committed.
      transaction.oncomplete = () => resolve(request.result);
      transaction.onerror = fail;
      transaction.onabort = fail;
    });
  } catch (error) {
    throw await toDeviceAuthError(error, assumedFailure);
  } finally {
    database.close();
  }
}

export const readAuthValue = (key: AuthKey): Promise<unknown> =>
  runTransaction('readonly', 'Failed to read auth database', 'storage_unavailable', (store) =>
    store.get(key),
  );

export const writeAuthValue = async (key: AuthKey, value: unknown): Promise<void> => {
  await runTransaction('readwrite', 'Failed to write auth database', 'storage_full', (store) =>
    store.put(value, key),
  );
};

/**
 * Writes only when there is something to delete: when a page is left during a write, Safari may keep the database locked
 * for minutes.
 */
export const deleteAuthValue = async (key: AuthKey): Promise<void> => {
  if ((await readAuthValue(key)) === undefined) return;
  await runTransaction('readwrite', 'Failed to update auth database', 'storage_unavailable', (store) =>
    store.delete(key),
  );
};

/** Deletes it only while it has this value: other tabs share the database. */
export const deleteAuthValueIf = async (key: AuthKey, value: string): Promise<void> => {
  await runTransaction('readwrite', 'Failed to update auth database', 'storage_unavailable', (store) => {
    // Reading and deleting share one transaction, so no other tab can store a new value between
    // them. The deletion has to be requested within the callback, while the transaction is still
    // active.
    const reading = store.get(key);
    reading.onsuccess = () => {
      if (reading.result === value) store.delete(key);
    };
    return reading;
  });
};
