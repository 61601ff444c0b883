// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { GameSettingsFields } from './GameSettingsFields.tsx';

test('a tap on the text of a switch changes its setting', async () => {
  // React's act warns unless this flag is set.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const page = document.createElement('div');
  document.body.append(page);
  const root = createRoot(page);
  const onChange = vi.fn();
  await act(async () =>
    root.render(
      <GameSettingsFields gameSlug="color_floor" values={{ fallingTiles: false }} onChange={onChange} />,
    ),
  );
  // This span only wraps the texts, so the click can reach the switch through its label alone.
  page.querySelector<HTMLElement>('label span')?.click();
  // Comparing the whole list of calls also fails if one tap reports twice.
  expect(onChange.mock.calls).toEqual([[{ fallingTiles: true }]]);
  await act(async () => root.unmount());
});
