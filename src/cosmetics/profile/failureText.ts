import { showToast } from '#core/messages/toastStore.ts';

/** Shows what the server said, or the given text when it said nothing. */
export function showFailure(error: unknown, fallback: string) {
  showToast(error instanceof Error && error.message ? error.message : fallback, 'error');
}
