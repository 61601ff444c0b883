// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { sessionStore } from '#core/session/store.ts';
import { useStaffData } from './useStaffData.ts';

const load = vi.fn<(token: string) => Promise<string>>();
const box = document.createElement('div');
let cache: QueryClient;
let root: Root;
/**
 * Renewed at each render, so that a test can change the data from outside the component.
 */
let change: ReturnType<typeof useStaffData<string>>['setData'];

function Tab({ isCurrent }: { isCurrent: boolean }) {
  const rows = useStaffData({
    queryKey: ['rows'],
    // Leaves out the signal, so that the recorded calls hold the token alone.
    load: (token) => load(token),
    fallbackError: 'failed',
    isCurrent,
  });
  change = rows.setData;
  // Joins what is there, so rows that stay during a reload read as 'rows loading'.
  return [rows.data, rows.isLoading && 'loading', rows.error].filter(Boolean).join(' ') || 'nothing';
}

/**
 * `flushSync` finishes the render before the next line of the test runs.
 */
const show = (isCurrent: boolean) =>
  flushSync(() =>
    root.render(
      <QueryClientProvider client={cache}>
        <Tab isCurrent={isCurrent} />
      </QueryClientProvider>,
    ),
  );
const shows = (text: string) => vi.waitFor(() => expect(box.textContent).toBe(text));

/** The next load, which ends when the test says so. */
function holdLoad() {
  // Set as soon as the promise is made, because its executor runs synchronously. Call `holdLoad`
  // before the render that starts the load, or that load gets no held promise.
  let settle: { answer: (rows: string) => void; fail: (reason: Error) => void };
  load.mockReturnValueOnce(new Promise((answer, fail) => (settle = { answer, fail })));
  // The error has no message, so the hook shows its fallback, 'failed'.
  return { answer: (rows: string) => settle.answer(rows), fail: () => settle.fail(new Error()) };
}

beforeEach(() => {
  // A new client for each test keeps the rows of one out of the next.
  cache = new QueryClient();
  root = createRoot(box);
  sessionStore.setState({ token: 'first' });
  // Vitest runs the returned function after the test. It reads `root` only then, so it also
  // unmounts a root that the test has replaced.
  return () => root.unmount();
});

test('each entry of a tab loads anew; the last rows stay meanwhile, and when that fails', async () => {
  show(false);
  await shows('nothing');
  const first = holdLoad();
  show(true);
  await shows('loading');
  first.answer('rows');
  await shows('rows');
  change((held) => `changed ${held}`);
  await shows('changed rows');

  show(false);
  // Another token shows that it is read anew at each load, as the recorded calls confirm at the
  // end.
  sessionStore.setState({ token: 'second' });
  const second = holdLoad();
  show(true);
  await shows('changed rows loading');
  second.fail();
  await shows('changed rows failed');
  expect(load.mock.calls).toEqual([['first'], ['second']]);
});

test('an answer that comes after the page was left is not shown at the next visit', async () => {
  const late = holdLoad();
  show(true);
  await shows('loading');
  root.unmount();
  // The cache stays the same, so an answer to the abandoned load could still reach this visit
  // through it.
  root = createRoot(box);
  const next = holdLoad();
  show(true);
  await shows('loading');
  // The late answer comes first, while the new load is still waiting for its own.
  late.answer('late');
  next.answer('new');
  await shows('new');
});
