import { type ChildProcess, fork } from 'node:child_process';
import { setPriority } from 'node:os';
import type { PictureAnswers, PictureOrders } from './pictureWork.ts';

const patienceMs = 20_000;
const lowPriority = 10;

const typeScript = new URL('../runTypeScript.mjs', import.meta.url).href;

function start(): ChildProcess {
  const child = fork(new URL('pictureWork.ts', import.meta.url), { execArgv: ['--import', typeScript] });
  if (child.pid) setPriority(child.pid, lowPriority);
  return child;
}

/**
 * Decodes pictures of players, one after another. Even a picture of a few bytes can take seconds and gigabytes, so a
 * process of its own does it, which is killed when it takes too long, and started again when it is needed.
 */
export function createPictureProcess<Task extends keyof PictureOrders>(task: Task) {
  let child: ChildProcess | null = null;
  let last: Promise<unknown> = Promise.resolve();
  let isClosed = false;

  function send(order: PictureOrders[Task]): Promise<PictureAnswers[Task] | null> {
    if (isClosed) return Promise.resolve(null);
    child ??= start();
    const worker = child;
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
    /** Null when the process died or had to be killed. */
    ask(order: PictureOrders[Task]): Promise<PictureAnswers[Task] | null> {
      const answer = last.then(() => send(order));
      last = answer;
      return answer;
    },
    close() {
      isClosed = true;
      child?.kill();
    },
  };
}
