import { type ChildProcess, fork } from 'node:child_process';
import { setPriority } from 'node:os';
import type { UserId } from '#rules/records/ids.ts';
import { createJobQueue } from '../jobQueue.ts';
import type { PictureAnswers, PictureOrders } from './pictureWork.ts';

const patienceMs = 20_000;
const lowPriority = 10;

const typeScript = new URL('../runTypeScript.mjs', import.meta.url).href;

/** Resolves when the process can work, or has failed to start. */
async function start(task: keyof PictureOrders): Promise<ChildProcess> {
  const child = fork(new URL('pictureWork.ts', import.meta.url), { execArgv: ['--import', typeScript] });
  await new Promise((resolve) => child.once('message', resolve).once('exit', resolve).once('error', resolve));
  // Somebody waits for his upload, while a preview can be late.
  if (task === 'preview' && child.pid && child.connected) setPriority(child.pid, lowPriority);
  return child;
}

/**
 * Decodes pictures of players, one after another, whose owners take turns. Even a picture of a few bytes can take seconds
 * and gigabytes, so a process of its own does it, which is killed when it takes too long, and started again when it is
 * needed.
 */
export function createPictureProcess<Task extends keyof PictureOrders>(task: Task) {
  let child: Promise<ChildProcess> | null = null;
  const runInTurn = createJobQueue();
  let isClosed = false;

  async function send(order: PictureOrders[Task]): Promise<PictureAnswers[Task] | null> {
    if (isClosed) return null;
    // The system may have ended it since the last picture.
    if (child && !(await child).connected) child = null;
    child ??= start(task);
    const worker = await child;
    if (!worker.connected) {
      child = null;
      return null;
    }
    return new Promise((resolve) => {
      const timer = setTimeout(() => worker.kill('SIGKILL'), patienceMs);
      function finish(answer: PictureAnswers[Task] | null) {
        clearTimeout(timer);
        worker.off('message', finish).off('exit', giveUp).off('error', giveUp);
        resolve(answer);
      }
      function giveUp() {
        child = null;
        finish(null);
      }
      worker.on('message', finish).on('exit', giveUp).on('error', giveUp);
      worker.send({ task, order });
    });
  }

  return {
    /** Null when the process did not start, died or had to be killed. */
    ask(ownerId: UserId, order: PictureOrders[Task]): Promise<PictureAnswers[Task] | null> {
      return runInTurn(ownerId, () => send(order)).catch((error) => {
        console.error('[pictures] the process could not be started', error);
        child = null;
        return null;
      });
    },
    close() {
      isClosed = true;
      void child?.then((worker) => worker.kill());
    },
  };
}
