import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** The layer that shows a new item. */
export const revealOf = (page: Page) => page.getByRole('button', { name: 'بستن افکت آیتم' });

export async function endReveal(page: Page, name: string) {
  await revealOf(page).getByText(name).waitFor();
  // Taps right after its appearance are ignored.
  await expect
    .poll(async () => {
      await revealOf(page)
        .click({ timeout: 500 })
        .catch(() => {});
      return revealOf(page).getByText(name).count();
    })
    .toBe(0);
}
