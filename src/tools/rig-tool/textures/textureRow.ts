/*
 * Builds a row of the texture list, with preview, name, size, buttons and, where slots can be
 * patched, the effect controls. The entry is the shared state: a replacement changes it, and
 * refresh copies it to the page. Download and replacement go through one wrapper that locks the
 * buttons and reports errors. Both check after their asynchronous part whether the row is still on
 * the page, as a newly listed model removes the old rows.
 */
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { downloadBlob } from '#ui/download.ts';
import { controls } from '../page/controls.ts';
import { makeElement, makeIcon } from '../page/makeElement.ts';
import { setStatusText, type Tone } from '../page/statusBox.ts';
import { makeEffectControls } from './textureEffects.ts';
import { imageNaturalSize, replaceTexture, type TextureEntry, type TextureImage } from './textureEntries.ts';
import { decodeImageFile, readTextureBlob, textureExtensions } from './textureFiles.ts';

/**
 * Side of the square preview before the pixel ratio is applied: a ratio of 1.5 gives a canvas of
 * 81 pixels, and a ratio of 3 is capped at 2 and gives 108.
 */
const previewSize = 54;

/** An empty text hides the box. */
export function setTextureStatus(text: string, tone: Tone = 'idle') {
  setStatusText(controls.textureStatus, text, tone);
  controls.textureStatus.classList.toggle('hidden', text === '');
}

function drawPreview(canvas: HTMLCanvasElement, image: TextureImage) {
  const side = Math.round(previewSize * Math.min(window.devicePixelRatio, 2));
  // A new size also clears the canvas.
  canvas.width = side;
  canvas.height = side;
  const [width, height] = imageNaturalSize(image);
  // The smaller ratio keeps the whole image inside. For 200 × 100 on a side of 108 the scale is
  // 0.54, so it is drawn as 108 × 54, with left 0 and top 27.
  const scale = Math.min(side / width, side / height);
  const left = (side - width * scale) / 2;
  const top = (side - height * scale) / 2;
  canvas.getContext('2d')?.drawImage(image, left, top, width * scale, height * scale);
}

function makeButton(icon: string, text: string): HTMLButtonElement {
  const button = makeElement('button', '', { type: 'button' });
  button.append(makeIcon(icon), text);
  return button;
}

export function buildTextureRow(
  entry: TextureEntry,
  parser: GLTF['parser'] | undefined,
  onChange: () => void,
): HTMLElement {
  const row = makeElement('div', 'texture-row');
  const preview = makeElement('canvas');
  const name = makeElement('bdi', 'texture-name');
  const size = makeElement('span', 'hint', { dir: 'ltr' });
  const download = makeButton('download', 'دانلود');
  const replace = makeButton('replace', 'جایگزینی');
  const picker = makeElement('input', '', { type: 'file', accept: 'image/*', hidden: true });
  const effects = makeEffectControls(entry.uses, onChange);
  const buttons = makeElement('div', 'button-pair');
  buttons.append(download, replace, picker);
  row.append(preview, name, size, buttons);
  if (effects) row.append(effects.element);

  // Must run again after the entry changes, since nothing else carries its new image and name to
  // the page.
  const refresh = () => {
    const shownName = entry.file?.name ?? entry.name;
    drawPreview(preview, entry.image);
    name.textContent = shownName;
    name.title = shownName;
    size.textContent = imageNaturalSize(entry.image).join(' × ');
    download.ariaLabel = `دانلود ${shownName}`;
    replace.ariaLabel = `جایگزینی ${shownName}`;
    effects?.nameFor(shownName);
  };
  refresh();

  /** Disables both buttons meanwhile; a failure is shown only if the row is still listed. */
  const run = async (work: () => Promise<void>, failure: string) => {
    download.disabled = true;
    replace.disabled = true;
    try {
      // Awaited inside the try block so that rejections are caught here; callers can therefore
      // drop the returned promise.
      await work();
    } catch (error) {
      console.warn(failure, error);
      if (row.isConnected) setTextureStatus(failure, 'err');
    }
    download.disabled = false;
    replace.disabled = false;
  };

  download.addEventListener('click', () =>
    run(async () => {
      const blob = await readTextureBlob(entry, parser);
      // Cuts one extension so that it is not doubled: "wood.png" with a JPEG blob is saved as
      // "wood.jpg".
      const base = entry.name.replace(/\.[a-z0-9]{2,5}$/i, '');
      // The lookup finds an extension because, without a replacement file, readTextureBlob returns
      // only types from that table.
      const fileName = entry.file?.name ?? `${base}.${textureExtensions[blob.type]}`;
      if (row.isConnected) downloadBlob(blob, fileName);
    }, 'دانلود تکسچر انجام نشد.'),
  );
  replace.addEventListener('click', () => picker.click());
  picker.addEventListener('change', () => {
    const file = picker.files?.[0];
    // Without clearing, choosing the same file again would fire no change event.
    picker.value = '';
    if (!file) return;
    void run(async () => {
      const image = await decodeImageFile(file);
      // The replacements of a removed row have already been released, so textures made now would
      // never be disposed.
      if (!row.isConnected) return;
      replaceTexture(entry, image, file);
      onChange();
      refresh();
      setTextureStatus('تکسچر جایگزین شد.', 'ok');
    }, 'تصویر تکسچر قابل بارگذاری نبود.');
  });
  return row;
}
