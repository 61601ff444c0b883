import { showFailure } from '#core/messages/showFailure.ts';
import { pause } from '#core/pause.ts';
import { isUnanswered } from '#core/rest/apiError.ts';

const pauseMs = 1000;
/** Failures in a row before the user is told; short breaks of the connection pass unnoticed. */
const toldAfter = 4;

/**
 * Repeats a call until the server answers, as it may have handled one whose answer was lost. `isWanted`: whether anybody
 * still waits for it.
 */
export async function untilAnswered<Answer>(
  call: () => Promise<Answer>,
  isWanted = () => true,
): Promise<Answer> {
  for (let failures = 1; ; failures += 1) {
    try {
      return await call();
    } catch (error) {
      if (!isUnanswered(error) || !isWanted()) throw error;
      if (failures === toldAfter) showFailure(error, '');
    }
    await pause(pauseMs);
  }
}
