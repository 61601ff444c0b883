// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { ReportRecord } from '#rules/records/staffPeople.ts';
import { ReportsList } from './ReportsList.tsx';

/**
 * Settles the pending restriction request. It stays undefined until the request is made, so the
 * test chooses when the server answers.
 */
let answer: (() => void) | undefined;
// `active: false` makes the dialog offer its form instead of a running restriction.
vi.mock('#core/rest/staff/adminRestrictions.ts', () => ({
  getAdminUserRestriction: async () => ({ active: false }),
  postAdminUserRestriction: () =>
    new Promise((resolve) => {
      answer = () => resolve({ timeoutUntil: null });
    }),
}));
vi.mock('#people/avatar/UserAvatar.tsx', () => ({ UserAvatar: () => null }));
vi.mock('#ui/buttons/clickSound.ts', () => ({ playClickSound: () => {} }));
// Plain buttons put the items of each row straight into the document, with no menu to open first.
vi.mock('../lists/RowMenu.tsx', () => ({
  RowMenu: ({ items }: { items: { label: string; onClick: () => void }[] }) =>
    items.map(({ label, onClick }) => (
      <button key={label} type="button" onClick={onClick}>
        {label}
      </button>
    )),
}));

/**
 * One text serves as id, handle and name, so the dialog's text tells whose it is.
 */
const reportOn = (id: string) =>
  ({ id, reportedId: id, reportedUserId: id, reportedUserName: id, createdAt: '2026-01-01' }) as ReportRecord;
/**
 * `index` counts only the buttons with this label, here one for each row. A missing button is
 * passed over silently, so the expectations after a tap have to notice it.
 */
const tap = (label: string, index = 0) =>
  act(async () =>
    [...document.querySelectorAll('button')]
      .filter(
        (button) => (button.textContent || button.ariaLabel || button.querySelector('img')?.alt) === label,
      )
      .at(index)
      ?.click(),
  );

test('a restriction that is set late leaves the dialog open that was opened meanwhile for another user', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // jsdom has no `ResizeObserver`, so an empty one stands in.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () =>
    root.render(
      <QueryClientProvider client={new QueryClient()}>
        <ReportsList
          reports={[reportOn('reza'), reportOn('mina')]}
          loading={false}
          error={null}
          onReportsDeleted={() => {}}
        />
      </QueryClientProvider>,
    ),
  );
  // Undefined when no dialog is open, since a closed one does not match the selector.
  const dialog = () => document.querySelector('[role=dialog][aria-hidden=false]')?.textContent;
  await tap('تایم‌اوت', 0);
  expect(dialog()).toContain('reza');
  // The form appears only after the status has loaded.
  await act(async () =>
    vi.waitFor(() => expect(document.querySelector('[role=dialog] input')).not.toBeNull()),
  );
  // The request now hangs, as `answer` has not been called.
  await tap('اعمال تایم‌اوت');
  await tap('بستن');
  expect(dialog()).toBeUndefined();
  await tap('تایم‌اوت', 1);
  expect(dialog()).toContain('mina');
  // Without this check `answer?.()` could do nothing and the test would still pass.
  expect(answer).toBeDefined();
  // The late success calls the `onClose` that belongs to the first user's dialog.
  await act(async () => answer?.());
  expect(dialog()).toContain('mina');
  act(() => root.unmount());
});
