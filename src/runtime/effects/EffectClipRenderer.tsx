import { EffectLayerMesh } from './EffectLayerMesh.tsx';
import type { EffectDocument, EffectPose } from './effectDocument.ts';

interface EffectClipRendererProps {
  clip: EffectDocument;
  /** Milliseconds since the effect began; asked on every frame. */
  time: () => number;
  /** Number of the layer that is outlined. */
  selected?: number;
  /** Shown by the selected layer instead of its pose. */
  previewPose?: EffectPose;
  hiddenLayers?: readonly number[];
  onSelect?: (layer: number) => void;
  /** Told the picture's data URL. */
  onTextureLoadError?: (image: string) => void;
}

/** Over the scene's own things, in the order of the layers. */
const firstOrder = 30;

/**
 * Draws an effect in a 3D scene. It plays once: whoever shows it places it in a group and takes it away when its time
 * has passed.
 */
export function EffectClipRenderer(props: EffectClipRendererProps) {
  const { clip, time, selected, previewPose, hiddenLayers = [], onSelect, onTextureLoadError } = props;
  return clip.layers.map((layer, i) => {
    const isHidden = hiddenLayers.includes(i);
    return (
      <EffectLayerMesh
        // biome-ignore lint/suspicious/noArrayIndexKey: a layer is its place in the list; names may repeat
        key={i}
        layer={layer}
        image={clip.images[layer.image] ?? ''}
        time={time}
        order={firstOrder + i}
        flat={clip.space === '2d'}
        selected={i === selected}
        hidden={isHidden}
        previewPose={i === selected ? previewPose : undefined}
        pick={onSelect && !isHidden ? () => onSelect(i) : undefined}
        onTextureLoadError={onTextureLoadError}
      />
    );
  });
}
