/*
 * Offers the graphics qualities as a radio group bound directly to the settings store. A choice is
 * stored at once, without waiting for the save button of the sheet, and the hint below appears
 * while the automatic choice is active.
 */
import { useStore } from 'zustand';
import { graphicsQualityOptions } from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import { playClickSound } from '../buttons/clickSound.ts';

export function GraphicsQualityPicker() {
  // Folds two stored fields into one radio id. While graphicsQualityManual is false the result is
  // 'auto' whatever graphicsQuality holds, so a stored quality is not mistaken for a choice of the
  // user.
  const chosen = useStore(settingsStore, (state) =>
    state.graphicsQualityManual ? state.graphicsQuality : 'auto',
  );
  const setGraphicsQuality = useStore(settingsStore, (state) => state.setGraphicsQuality);
  return (
    <fieldset>
      <legend className="mb-3 font-extrabold">کیفیت گرافیک بازی</legend>
      <div className="grid grid-cols-2 gap-2.5">
        {graphicsQualityOptions.map(({ id, label }) => (
          <label key={id} className="choice">
            <input
              type="radio"
              name="graphics-quality"
              className="sr-only"
              checked={chosen === id}
              onChange={() => {
                playClickSound();
                setGraphicsQuality(id);
              }}
            />
            <span className="choice-dot" />
            {label}
          </label>
        ))}
      </div>
      {chosen === 'auto' && (
        <p className="mt-3 text-sm font-bold text-ink/70">کیفیت در مرحلهٔ آماده‌سازی بازی تعیین می‌شود.</p>
      )}
    </fieldset>
  );
}
