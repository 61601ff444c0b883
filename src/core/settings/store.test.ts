// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { getGraphicsProfile, getRenderDpr, qualityForFps } from './graphics.ts';

/** Loads the store with this record in storage, as a new page does. */
async function load(record?: object | string) {
  // A string is stored as it is, which allows broken JSON. Without a record the storage stays
  // untouched, so a second load sees what the first store wrote.
  if (record)
    localStorage.setItem('nuvaro-settings', typeof record === 'string' ? record : JSON.stringify(record));
  // The store reads storage once, while its module is evaluated. Without the reset the import
  // would return the cached store and ignore the new record.
  vi.resetModules();
  return (await import('./store.ts')).settingsStore;
}

beforeEach(() => localStorage.clear());
// The spies sit on the shared Storage.prototype: a getItem mock left in place would feed its
// record to the next test's load.
afterEach(() => vi.restoreAllMocks());

const graphics = (
  graphicsQuality: string,
  graphicsQualityManual: boolean,
  graphicsDetectVersion: number,
) => ({
  graphicsQuality,
  graphicsQualityManual,
  graphicsDetectVersion,
});

describe('settings', () => {
  // A detected quality lasts only while its version is 5, a picked one at any version. The unknown
  // "ultra" also loses its manual flag, while the volume beside it survives. "{" fails to parse
  // and "null" parses to null; both end in the defaults.
  it.each([
    [graphics('optimized', false, 4), graphics('high', false, 5)],
    [graphics('optimized', false, 5), graphics('optimized', false, 5)],
    [graphics('medium', true, 3), graphics('medium', true, 3)],
    [
      { ...graphics('ultra', true, 5), soundVolume: 7 },
      { ...graphics('high', false, 5), soundVolume: 7 },
    ],
    [{ musicVolume: 'loud' }, { musicVolume: 25 }],
    ['{', { soundVolume: 50, voiceVolume: 100 }],
    ['null', { soundVolume: 50 }],
  ])('load %o as %o', async (record, expected) => {
    expect((await load(record)).getState()).toMatchObject(expected);
  });

  it('outlive the page', async () => {
    const first = (await load()).getState();
    first.setVoiceVolume(0);
    first.setNotificationsEnabled(false);
    first.setGraphicsQuality('medium');
    // The volume of 0 shows that a falsy value isn't mistaken for a missing one, which would give
    // 100.
    expect((await load()).getState()).toMatchObject({
      voiceVolume: 0,
      notificationsEnabled: false,
      ...graphics('medium', true, 5),
    });
  });

  it('leave a picked quality alone until the user asks for the automatic one', async () => {
    const store = await load();
    store.getState().setGraphicsQuality('medium');
    store.getState().applyAutoGraphicsQuality('optimized');
    expect(store.getState().graphicsQuality).toBe('medium');
    store.getState().setGraphicsQuality('auto');
    // Choosing "auto" only clears the manual flag; medium stays until the next detection.
    expect(store.getState()).toMatchObject(graphics('medium', false, 5));
    store.getState().applyAutoGraphicsQuality('optimized');
    expect(store.getState()).toMatchObject(graphics('optimized', false, 5));
  });

  it('follow another tab without an answer to it, but for the quality that each detects', async () => {
    const store = await load(graphics('high', false, 5));
    // Set up after load, which itself calls setItem to store the record.
    const write = vi.spyOn(Storage.prototype, 'setItem');
    const record = JSON.stringify({ ...graphics('medium', false, 5), notificationsEnabled: false });
    // Stands in for the other tab's write: the event carries only the key, and the store then
    // reads the record itself.
    vi.spyOn(Storage.prototype, 'getItem').mockReturnValue(record);
    dispatchEvent(new StorageEvent('storage', { key: 'nuvaro-settings' }));
    // Neither side picked a quality, so this tab keeps high and takes over just the notifications.
    expect(store.getState()).toMatchObject({ graphicsQuality: 'high', notificationsEnabled: false });
    expect(write).not.toHaveBeenCalled();
  });

  it('hold without storage', async () => {
    const store = await load();
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    // The subscriber that saves runs within this call, so an uncaught storage error would surface
    // here.
    store.getState().setSoundVolume(3);
    expect(store.getState().soundVolume).toBe(3);
  });
});

describe('graphics', () => {
  // The limits belong to the better quality: 20 is already medium and 50 already high.
  it.each([
    [Number.NaN, 'optimized'],
    [19.9, 'optimized'],
    [20, 'medium'],
    [49.9, 'medium'],
    [50, 'high'],
  ])('%d frames a second mean "%s"', (fps, quality) => expect(qualityForFps(fps)).toBe(quality));

  it('draws no finer than the device needs', () => {
    vi.stubGlobal('devicePixelRatio', 3);
    // High gives min(3, 1.75); medium is first limited to 1.5, then to 1.35.
    expect([getGraphicsProfile('high').dpr, getGraphicsProfile('medium').dpr]).toEqual([1.75, 1.35]);
    expect(getRenderDpr('high')).toBe(3);
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
    // On iOS the ratio is limited even without the cap: min(3, 2) is 2.
    expect(getRenderDpr('high')).toBe(2);
    vi.stubGlobal('devicePixelRatio', 1);
    // The caps only lower the ratio, so a plain screen stays at 1.
    expect([getGraphicsProfile('high').dpr, getGraphicsProfile('medium').dpr]).toEqual([1, 1]);
  });
});
