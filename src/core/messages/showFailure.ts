import { messageOf } from './messageOf.ts';
import { showToast } from './toastStore.ts';

/** Shows the server's message, or `fallback` when the error has none. */
export function showFailure(error: unknown, fallback: string) {
  showToast(messageOf(error, fallback));
}
