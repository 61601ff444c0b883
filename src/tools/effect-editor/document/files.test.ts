/*
 * Checks what happens to a file chosen in the editor: it is refused with a message, or opened as a
 * new document. The JSON cases are mostly made from the bomb document that the store starts with,
 * with some fields replaced, and go through openFile as File objects. A stub stands in for the
 * browser's Image, so the tests decide which pictures can be decoded.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addImageLayer } from './documentEdits.ts';
import { currentDocument, editorStore, newEditor } from './editor.ts';
import { openFile } from './files.ts';

const { getState, setState } = editorStore;
const bomb = JSON.stringify(currentDocument(getState()));

beforeEach(() => {
  setState(newEditor(), true);
  vi.stubGlobal(
    'Image',
    class {
      src = '';
      decode = async () => {
        // Pictures whose URL ends in "AAAA" fail to decode; all others succeed at once.
        if (this.src.endsWith('AAAA')) throw new Error('The picture cannot be decoded.');
      };
    },
  );
});

const changedBomb = (fields: object) => JSON.stringify({ ...JSON.parse(bomb), ...fields });
const picture = 'data:image/png;base64,AAAA';

test.each([
  ['a model', 'glTF\u0002', /JSON/],
  ['an empty file', '', /JSON/],
  ['other JSON', '{"scenes": []}', 'ساختار فایل افکت معتبر نیست.'],
  ['null', 'null', 'ساختار فایل افکت معتبر نیست.'],
  ['a later format', changedBomb({ format: 'nuvaro.effect.v9' }), 'ساختار فایل افکت معتبر نیست.'],
  [
    'a picture from another host',
    changedBomb({ images: { glow: 'https://example.com/a.png' } }),
    'ساختار فایل افکت معتبر نیست.',
  ],
  [
    'a broken picture',
    changedBomb({ images: { ...JSON.parse(bomb).images, unused: picture } }),
    'The picture cannot be decoded.',
  ],
])('refuses %s; the shown effect stays', async (_, text, message) => {
  const before = getState();
  await openFile(new File([text], 'effect.json'), 'json');
  const { message: shown, ...after } = getState();
  expect(shown).toMatch(message);
  // The message is the only field that may differ. It was empty before, so putting the empty text
  // back lets the whole states be compared, including undo stack and isBusy.
  expect({ ...after, message: '' }).toEqual(before);
});

test('refuses pictures of other types, and more than 128 layers', async () => {
  await openFile(new File(['GIF'], 'a.gif', { type: 'image/gif' }), 'image');
  expect(getState().message).toBe('تصویر PNG، JPEG یا WebP انتخاب کن.');
  // addImageLayer stores the URL without decoding it, so the picture that the stub rejects can be
  // used to fill the layers.
  while (currentDocument(getState()).layers.length < 128) addImageLayer('layer', picture);
  await openFile(new File(['PNG'], 'a.png', { type: 'image/png' }), 'image');
  expect(getState().message).toBe('حداکثر ۱۲۸ لایه قابل استفاده است.');
  expect(currentDocument(getState()).layers).toHaveLength(128);
});

test('opens a file as a new document, each time under another key', async () => {
  // The same content is opened twice, so the key cannot depend on the file and the first copy is
  // not replaced.
  for (const key of ['imported-1', 'imported-2']) {
    await openFile(new File([bomb], 'bomb.json'), 'json');
    expect(getState()).toMatchObject({ currentKey: key, message: '', isBusy: false });
    expect(JSON.stringify(currentDocument(getState()))).toBe(bomb);
  }
});
