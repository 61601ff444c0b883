import { showToast } from './toastStore.ts';

/** Shows what the server said, or the given text when it said nothing. */
export function showFailure(error: unknown, fallback: string) {
  showToast(error instanceof Error && error.message.trim() ? error.message : fallback);
}
