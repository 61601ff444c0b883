/*
 * Panel section for choosing an effect, setting its space and duration, and moving JSON in and
 * out. It reads the store through selectors and sends changes back through the document functions,
 * so it keeps no state of its own. Loading and errors appear here too, as loadingKey and message
 * change in the store.
 */
import { builtInEffects } from '../built-in/builtInEffects.ts';
import { commitDuration } from '../document/documentEdits.ts';
import { currentDocument, editorStore, patchDocument, seekTo } from '../document/editor.ts';
import { chooseEffect, exportEffectJson, importedPrefix } from '../document/files.ts';
import { useEditor } from '../useEditor.ts';
import { FileButton } from './FileButton.tsx';
import { Icon } from './Icon.tsx';
import { PropertyNumberField } from './PropertyNumberField.tsx';

/**
 * Reads the time when it is called, not when the panel renders, so it seeks to the moment playback
 * has reached.
 */
const pause = () => seekTo(editorStore.getState().ms);

/** Chooses, opens and saves effects. */
export function EffectsSection({ isDisabled }: { isDisabled: boolean }) {
  const documents = useEditor((state) => state.documents);
  const currentKey = useEditor((state) => state.currentKey);
  // While set, this key takes precedence over currentKey in the list, so the chosen effect shows
  // as selected during loading. If loading fails, it becomes null and the list falls back to the
  // effect that is still open.
  const loadingKey = useEditor((state) => state.loadingKey);
  const message = useEditor((state) => state.message);
  const document = useEditor(currentDocument);
  // Takes the text from the document itself, which suits the first entry and imported files.
  // Built-in effects use their own label instead, because their documents may not be loaded yet.
  const toOption = (key: string) => (
    <option key={key} value={key}>{`${documents[key]?.name} · ${documents[key]?.game}`}</option>
  );
  return (
    <fieldset className="section" disabled={isDisabled}>
      <legend>افکت‌های بازی</legend>
      <select
        aria-label="انتخاب افکت"
        value={loadingKey ?? currentKey}
        onChange={(event) => chooseEffect(event.target.value)}
      >
        {toOption('bomb')}
        {builtInEffects.map(({ key, label }) => (
          <option key={key} value={key}>
            {label}
          </option>
        ))}
        {Object.keys(documents)
          .filter((key) => key.startsWith(importedPrefix))
          .map(toOption)}
      </select>
      {loadingKey && <output className="status">در حال خواندن دادهٔ افکت از بازی…</output>}
      <div className="pair">
        <label className="field">
          <span>محیط افکت</span>
          <select
            value={document.space}
            onChange={(event) => {
              pause();
              // The select gives a plain string; the comparison narrows it to the two allowed
              // spaces, with 3d for anything but 2d.
              patchDocument({ space: event.target.value === '2d' ? '2d' : '3d' });
            }}
          >
            <option value="2d">دوبعدی</option>
            <option value="3d">سه‌بعدی</option>
          </select>
        </label>
        <PropertyNumberField
          title="مدت (میلی‌ثانیه)"
          value={document.durationMs}
          min={1}
          max={60_000}
          step={1}
          pause={pause}
          commit={commitDuration}
        />
      </div>
      <div className="actions">
        <FileButton kind="json" accept=".json">
          <Icon name="upload" />
          ورود JSON
        </FileButton>
        <button type="button" className="primary" onClick={() => exportEffectJson(document)}>
          <Icon name="download" />
          خروجی JSON
        </button>
      </div>
      {message && (
        <p role="alert" dir="auto" className="error">
          {message}
        </p>
      )}
    </fieldset>
  );
}
