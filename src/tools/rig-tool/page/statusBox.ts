/*
 * Writes messages into status boxes and switches the loading overlay, keeping all state in the
 * elements' classes and text.
 */
import { controls } from './controls.ts';

export type Tone = 'idle' | 'ok' | 'warn' | 'err';

function setTone(box: HTMLElement, tone: Tone) {
  // Assigning className drops all earlier classes, so whether the box was hidden is read first and
  // put back afterwards. A new message does not reveal a hidden box.
  const isHidden = box.classList.contains('hidden');
  box.className = `status-box status-${tone}`;
  box.classList.toggle('hidden', isHidden);
}

export function setStatusText(box: HTMLElement, text: string, tone: Tone = 'idle') {
  setTone(box, tone);
  box.textContent = text;
}

/** Names and messages in `markup` must have passed `escapeHtml`. */
export function setStatusMarkup(box: HTMLElement, markup: string, tone: Tone = 'idle') {
  setTone(box, tone);
  box.innerHTML = markup;
}

export const setModelStatus = (markup: string, tone: Tone = 'idle') =>
  setStatusMarkup(controls.modelStatus, markup, tone);

export function setLoadingOverlay(isShown: boolean, text = 'در حال بارگذاری…') {
  controls.loading.classList.toggle('hidden', !isShown);
  controls.loadingText.textContent = text;
}

export const isLoadingShown = () => !controls.loading.classList.contains('hidden');
