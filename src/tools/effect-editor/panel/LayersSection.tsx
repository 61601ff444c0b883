/*
 * Lists the layers of the current document and edits the selected one's facing axes and colour. A
 * layer is identified by its index, which links the list to the track and hiddenLayers in the
 * store. Selecting, hiding, adding and removing go through the document functions, and the section
 * renders again from the changed store.
 */
import { effectFacingAxes } from '#board-kit/effects/effectDocument.ts';
import { removeLayer, toggleLayerHidden } from '../document/documentEdits.ts';
import {
  currentDocument,
  editorStore,
  hiddenLayersOf,
  patchLayer,
  seekTo,
  selectedLayer,
  selectLayer,
} from '../document/editor.ts';
import { useEditor } from '../useEditor.ts';
import { FileButton } from './FileButton.tsx';
import { Icon } from './Icon.tsx';

/**
 * Checkboxes for the axes around which the layer turns to the camera; shown for 3d effects only.
 */
function FacingAxes() {
  const { facingAxes } = useEditor(selectedLayer);
  return (
    <fieldset className="axes">
      <legend>چرخش رو به دوربین دور محور</legend>
      {effectFacingAxes.map((axis) => (
        <label key={axis} data-axis={axis.toUpperCase()}>
          <input
            type="checkbox"
            checked={facingAxes.includes(axis)}
            onChange={(event) => {
              // Seeks to the time already reached before the layer is patched, as the other panels
              // do when they pause for an edit.
              seekTo(editorStore.getState().ms);
              // The toggled axis takes the checkbox's new state and the others keep what the layer
              // has.
              const isFacing = (other: string) =>
                other === axis ? event.target.checked : facingAxes.some((known) => known === other);
              // Filtering the full list, instead of appending to the layer's own, keeps the axes
              // in one fixed order without duplicates, whichever was ticked first.
              patchLayer({ facingAxes: effectFacingAxes.filter(isFacing) });
            }}
          />
          {axis.toUpperCase()}
        </label>
      ))}
    </fieldset>
  );
}

/** The document's pictures; later ones are drawn over earlier ones. */
export function LayersSection({ isDisabled }: { isDisabled: boolean }) {
  const { layers, space, images } = useEditor(currentDocument);
  // The colour comes from the selected layer, while the list above it shows the whole document.
  const { color } = useEditor(selectedLayer);
  const track = useEditor((state) => state.track);
  const hiddenLayers = useEditor(hiddenLayersOf);
  // The remove button is disabled at one layer, so a document keeps at least one and there is
  // still something to select. The file input's accept list matches the types that importPicture
  // allows.
  return (
    <fieldset className="section" disabled={isDisabled}>
      <legend>لایه‌های تصویر</legend>
      <ul className="layers" aria-label="لایه‌های افکت">
        {layers.map(({ name, image, columns, rows }, i) => {
          // Hidden layers are held as indexes apart from the layers themselves, so hiding one
          // doesn't alter its data in this list.
          const isHidden = hiddenLayers.includes(i);
          const action = isHidden ? 'نمایش' : 'پنهان کردن';
          // The thumbnail shows a single cell of a sprite sheet: 4 columns and 2 rows give a
          // background size of 400% by 200%, which makes one cell as large as the box. The
          // data-hidden attribute is absent, not false, for a visible layer, so a stylesheet can
          // test for its presence.
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a layer is its place in the list; names may repeat
            <li key={i} data-hidden={isHidden || undefined}>
              <button
                type="button"
                className="layer"
                title={name}
                aria-pressed={i === track}
                onClick={() => selectLayer(i)}
              >
                <span
                  className="thumbnail"
                  style={{
                    backgroundImage: `url("${images[image]}")`,
                    backgroundSize: `${columns * 100}% ${rows * 100}%`,
                  }}
                />
                <span dir="auto">{name}</span>
              </button>
              <button
                type="button"
                className="eye"
                title={action}
                aria-label={`${action} ${name}`}
                onClick={() => toggleLayerHidden(i)}
              >
                <Icon name="eye" isStruck={isHidden} />
              </button>
            </li>
          );
        })}
      </ul>
      <div className="actions">
        <FileButton kind="image" accept="image/png,image/jpeg,image/webp">
          <Icon name="add" />
          افزودن تصویر
        </FileButton>
        <button type="button" disabled={layers.length === 1} onClick={removeLayer}>
          <Icon name="remove" />
          حذف لایه
        </button>
      </div>
      {space === '3d' && <FacingAxes />}
      <label className="field color">
        <span>رنگ لایه</span>
        <input type="color" value={color} onChange={(event) => patchLayer({ color: event.target.value })} />
      </label>
    </fieldset>
  );
}
