import { type BrowserContextOptions, chromium, type Page, type Browser as Program } from 'playwright-core';
import type { Reachable } from '#server/testPlayer.ts';

/**
 * The first two start a renderer for the invisible address bar of every phone, 2.5 s of processor time each. The others
 * are what Playwright switches off itself: Chromium reads the last such list only.
 */
const unusedFeatures = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
];

/** What phones are opened in. */
export type Browser = Pick<Program, 'newContext' | 'close'>;

export const launchBrowser = (...flags: string[]): Promise<Program> =>
  chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [
      '--no-sandbox',
      '--autoplay-policy=no-user-gesture-required',
      `--disable-features=${unusedFeatures}`,
      ...flags,
    ],
  });

/** Serves all test files of this process, which run one after another: each start costs 5 s of processor time. */
let shared: Program | undefined;

/** The browser of a test file that needs no flags. Closing it closes its phones. */
export async function shareBrowser(): Promise<Browser> {
  if (!shared?.isConnected()) shared = await launchBrowser();
  const program = shared;
  return {
    newContext: (options) => program.newContext(options),
    close: async () => {
      await Promise.all(program.contexts().map((context) => context.close()));
    },
  };
}

/** Address and text of every open page of the shared browser. */
export const describePages = (): Promise<string[]> =>
  Promise.all(
    (shared?.contexts() ?? [])
      .flatMap((context) => context.pages())
      .map(async (page) => {
        const text = await page.locator('body').innerText({ timeout: 5000 }).catch(String);
        return `${page.url()}: ${text.replace(/\s+/g, ' ').slice(0, 500)}`;
      }),
  );

const phoneScreen: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'fa-IR',
  timezoneId: 'Asia/Tehran',
};

/** A browser context with its own storage; any console error of the page fails the test. */
export interface Phone {
  page: Page;
  /** Errors that the test provokes; any others make `close` fail. */
  expectedErrors: RegExp[];
  close: () => Promise<void>;
  /** Resolves when the page gets a message of this name from the server. */
  hear: (name: string) => Promise<void>;
}

/** Longer than any step takes, so that a busy machine causes no failures. */
export const patienceMs = 120_000;

/**
 * Stops animations that never end, such as the shine behind a button: without a graphics card each of them costs half a
 * processor core, as long as its page is open.
 */
function stopEndlessAnimations() {
  addEventListener('animationstart', ({ target, animationName }) => {
    if (!(target instanceof Element)) return;
    for (const animation of target.getAnimations({ subtree: true })) {
      const isNamed = animation instanceof CSSAnimation && animation.animationName === animationName;
      if (isNamed && animation.effect?.getTiming().iterations === Number.POSITIVE_INFINITY) animation.pause();
    }
  });
}

/** Chromium's words for a message that leaves while the server closes the connection, which no client can avoid. */
const crossedClosing = /^WebSocket is already in CLOSING or CLOSED state/;

export async function openPhone(
  browser: Browser,
  address: string,
  options?: BrowserContextOptions,
): Promise<Phone> {
  const context = await browser.newContext({ ...phoneScreen, ...options });
  context.setDefaultTimeout(patienceMs);
  await context.addInitScript(stopEndlessAnimations);
  const page = await context.newPage();
  const hearers = new Map<string, () => void>();
  const read = (payload: string | Buffer) => {
    for (const [name, resolve] of hearers) if (payload.includes(`["${name}"`)) resolve();
  };
  page.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => read(payload)));
  // After a lost connection the socket may come back without a WebSocket.
  page.on('requestfinished', async (request) => {
    if (!request.url().includes('transport=polling') || hearers.size === 0) return;
    const answer = await request.response().catch(() => null);
    read((await answer?.text().catch(() => '')) ?? '');
  });
  const errors: string[] = [];
  const expectedErrors: RegExp[] = [crossedClosing];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`${message.text()} (${message.location().url})`);
  });
  await page.goto(address);
  const close = async () => {
    await context.close();
    const faults = errors.filter((text) => !expectedErrors.some((expected) => expected.test(text)));
    if (faults.length > 0) throw new Error(`The page reported errors:\n${faults.join('\n')}`);
  };
  const hear = (name: string) => new Promise<void>((resolve) => hearers.set(name, resolve));
  return { page, expectedErrors, close, hear };
}

/** Signs in through the UI; a number that is new to the server is registered under `name`. */
export async function signInOnPage(page: Page, server: Reachable, phoneNumber: string, name = 'آرش') {
  await page.getByLabel('شماره موبایل').fill(phoneNumber);
  await page.getByRole('button', { name: 'ارسال کد' }).click();
  const codeField = page.getByLabel('کد 6 رقمی');
  await codeField.waitFor();
  await codeField.fill(await server.readCode(phoneNumber));
  const nameField = page.getByLabel('نام نمایشی');
  const signedIn = page.getByRole('dialog').waitFor({ state: 'hidden' });
  await Promise.race([nameField.waitFor(), signedIn]);
  if (await nameField.isVisible()) {
    await nameField.fill(name);
    await page.getByRole('button', { name: 'تکمیل ثبت نام' }).click();
  }
  await signedIn;
}
