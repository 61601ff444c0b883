/*
 * Uploads a form by `XMLHttpRequest`, which reports upload progress, and returns the address of
 * the stored file. The request runs inside `whileRunning`, so it can be aborted from outside, and
 * a timer aborts it after a long silence. Progress rises to 80 with the transfer, creeps on while
 * the server works and reaches 100 only after a valid answer.
 */
import type { Path } from '#rules/rest/routes.ts';
import type { UploadResult } from '#rules/rest/uploads.ts';
import { ApiError } from './apiError.ts';
import { buildApiUrl, buildAuthHeaders, logRefusal, parseJsonText, readRefusalMessage } from './client.ts';
import { DeadLineError, whileRunning } from './running.ts';

export type UploadProgress = (percent: number) => void;

/** Upload progress covers 80 of 100 per cent; the server's processing time is estimated by a slowing bar. */
const transferShare = 80;
const creepIntervalMs = 450;
const creepFactor = 0.12;
const highestGuess = 99;

/**
 * Keeps the last percentage in a closure that the three returned functions share.
 */
function trackProgress(onProgress?: UploadProgress) {
  let percent = 0;
  let creep: ReturnType<typeof setInterval> | undefined;
  const report = (value: number) => {
    // The bar never moves back, and 99 is the ceiling until the answer is in. Unchanged values are
    // not reported.
    const next = Math.max(percent, Math.min(highestGuess, Math.round(value)));
    if (next === percent) return;
    percent = next;
    onProgress?.(percent);
  };
  return {
    sent: (share: number) => report(share * transferShare),
    startCreep: () => {
      report(transferShare);
      // Each tick adds 12 per cent of what is left to 99, rounded up: 80 becomes 83, then 85, then
      // 87. The minimum of 1 keeps it moving near the end.
      creep = setInterval(
        () => report(percent + Math.max(1, Math.ceil((highestGuess - percent) * creepFactor))),
        creepIntervalMs,
      );
    },
    stopCreep: () => clearInterval(creep),
  };
}

const brokenText = 'خطا در برقراری ارتباط با سرور آپلود';

const isUploadAnswer = (body: unknown): body is UploadResult =>
  typeof body === 'object' &&
  body !== null &&
  'success' in body &&
  body.success === true &&
  'url' in body &&
  typeof body.url === 'string' &&
  body.url !== '';

function readUploadAnswer(request: XMLHttpRequest, url: string): UploadResult {
  const { status } = request;
  const body = parseJsonText(request.responseText);
  if (status < 200 || status > 299) {
    const message = readRefusalMessage(body, 'Request failed');
    logRefusal(status, url, message, body);
    throw new ApiError(message, status);
  }
  // A 2xx status is not enough: without `success` and a non-empty `url` the upload counts as
  // failed.
  if (!isUploadAnswer(body)) {
    throw new ApiError(readRefusalMessage(body, 'آپلود ناموفق بود.'), status);
  }
  return { success: true, url: body.url };
}

/** Time for an answer after the last progress: slow connections still have to send what the device has buffered. */
const silenceMs = 90_000;
const slowestBytesPerMs = 10;
const mostBufferedBytes = 2_000_000;

/**
 * Text counts by its length in UTF-16 units, which is close enough as the sum only sets the
 * patience.
 */
const bytesOf = (form: FormData) =>
  [...form.values()].reduce((sum, value) => sum + (typeof value === 'string' ? value.length : value.size), 0);

/** Posts a form. Large files may take as long as they need while the upload goes on. */
export async function uploadWithProgress(
  path: Path,
  token: string,
  form: FormData,
  onProgress?: UploadProgress,
): Promise<UploadResult> {
  const headers = await buildAuthHeaders(token);
  const url = buildApiUrl(path);
  const progress = trackProgress(onProgress);
  const request = new XMLHttpRequest();
  // A form of 1,000,000 bytes gets 90 s + 100 s = 190 s. The cap limits the total to 290 s.
  const patienceMs = silenceMs + Math.min(bytesOf(form), mostBufferedBytes) / slowestBytesPerMs;
  const abortion = new AbortController();
  const giveUp = () => abortion.abort(new DeadLineError());
  let timer = setTimeout(giveUp, patienceMs);
  const send = () =>
    new Promise<void>((resolve, reject) => {
      request.upload.onprogress = (event) => {
        // Each progress event restarts the full wait, so the limit applies to silence and not to
        // the whole upload.
        clearTimeout(timer);
        timer = setTimeout(giveUp, patienceMs);
        if (event.lengthComputable && event.total > 0) progress.sent(event.loaded / event.total);
      };
      // This fires when the body has been sent, not when the answer arrives; `request.onload`
      // marks that.
      request.upload.onload = progress.startCreep;
      request.onload = () => resolve();
      request.onerror = () => reject(new ApiError(brokenText, 0));
      request.onabort = () => {
        // `giveUpRequests` aborts with the same reason as the timer, so both show the connection
        // error and other aborts show the cancel text.
        const isLineDead = abortion.signal.reason instanceof DeadLineError;
        reject(new ApiError(isLineDead ? brokenText : 'آپلود لغو شد.', 0));
      };
      abortion.signal.addEventListener('abort', () => request.abort());
      request.open('POST', url);
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
      request.send(form);
    });
  try {
    // The empty token keeps the upload running when `dropRequests` ends a session by its token.
    await whileRunning(abortion, '', send);
  } finally {
    // Runs after failures too; otherwise the interval would go on reporting progress for an upload
    // that has ended.
    clearTimeout(timer);
    progress.stopCreep();
  }
  const result = readUploadAnswer(request, url);
  onProgress?.(100);
  return result;
}
