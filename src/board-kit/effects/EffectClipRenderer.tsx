import { EffectLayerMesh } from './EffectLayerMesh.tsx';
import type { EffectDocument, EffectPose } from './effectDocument.ts';

interface EffectClipRendererProps {
  clip: EffectDocument;
  /** Milliseconds since the start of the effect; called every frame. */
  time: () => number;
  /** Index of the layer that is outlined. */
  selected?: number;
  /** Replaces the pose of the selected layer. */
  previewPose?: EffectPose;
  hiddenLayers?: readonly number[];
  onSelect?: (layer: number) => void;
  /** Called with the picture's data URL. */
  onTextureLoadError?: (image: string) => void;
}

/** `renderOrder` of the first layer: above the scene's own objects. */
const firstOrder = 30;

/** Renders an effect in a 3D scene. It plays once: the caller positions it in a group and unmounts it at the end. */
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
