import { type Material, Texture, TextureSource } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';

/** What the loader and the replacement give; a canvas can draw all of them. */
export type TextureImage = HTMLImageElement | HTMLCanvasElement | ImageBitmap;

/** An image as the model's file describes it. */
interface ImageDefinition {
  bufferView?: number;
  mimeType?: string;
  uri?: string;
}

export interface TextureUse {
  material: Material;
  slot: string;
  /** The model's own texture in this slot. */
  texture: Texture;
}

/** One image of the model, with all the materials that show it. */
export interface TextureEntry {
  name: string;
  /** The image shown now. */
  image: TextureImage;
  imageDef: ImageDefinition | null;
  uses: TextureUse[];
  replacements: Map<Texture, Texture>;
  /** The file that was chosen as replacement. */
  file: File | null;
}

export const imageNaturalSize = (image: TextureImage): [width: number, height: number] =>
  image instanceof HTMLImageElement ? [image.naturalWidth, image.naturalHeight] : [image.width, image.height];

const isShownImage = (image: unknown): image is TextureImage =>
  (image instanceof HTMLImageElement || image instanceof HTMLCanvasElement || image instanceof ImageBitmap) &&
  imageNaturalSize(image).every((side) => side > 0);

function readImageDefinitions(parser: GLTF['parser'] | undefined): Map<unknown, ImageDefinition> {
  const definitions = new Map<unknown, ImageDefinition>();
  for (const [texture, place] of parser?.associations ?? []) {
    // Materials that the loader has cloned are listed without an index.
    const index = place?.textures;
    if (!(texture instanceof Texture) || index === undefined) continue;
    const { source, extensions } = parser!.json.textures[index];
    // With an extension, the texture's image is not the one in `source`.
    if (!extensions && source !== undefined) definitions.set(texture.image, parser!.json.images[source]);
  }
  return definitions;
}

/** Gathers the images of a model's materials, in the order in which they are met. */
export function readTextureEntries(
  parser: GLTF['parser'] | undefined,
  materials: ReadonlySet<Material>,
): TextureEntry[] {
  const definitions = readImageDefinitions(parser);
  const entries = new Map<TextureImage, TextureEntry>();
  for (const material of materials) {
    for (const [slot, texture] of Object.entries(material)) {
      if (!(texture instanceof Texture) || !isShownImage(texture.image)) continue;
      const { image } = texture;
      const entry: TextureEntry = entries.get(image) ?? {
        name: texture.name.split(/[/\\]/).at(-1) || `texture-${entries.size + 1}`,
        image,
        imageDef: definitions.get(image) ?? null,
        uses: [],
        replacements: new Map(),
        file: null,
      };
      entry.uses.push({ material, slot, texture });
      entries.set(image, entry);
    }
  }
  return [...entries.values()];
}

export function releaseReplacements({ replacements }: TextureEntry) {
  for (const texture of replacements.values()) texture.dispose();
}

/** Shows another image everywhere the entry is used, with the settings of the model's own textures. */
export function replaceTexture(entry: TextureEntry, image: TextureImage, file: File) {
  const source = new TextureSource(image);
  const replacements = new Map<Texture, Texture>();
  for (const { material, slot, texture } of entry.uses) {
    let copy = replacements.get(texture);
    if (!copy) {
      copy = texture.clone();
      copy.source = source;
      copy.userData.mimeType = 'image/png';
      copy.needsUpdate = true;
      replacements.set(texture, copy);
      // Frees graphics memory only; the image stays, and can be uploaded again.
      texture.dispose();
    }
    Reflect.set(material, slot, copy);
    material.needsUpdate = true;
  }
  releaseReplacements(entry);
  Object.assign(entry, { replacements, image, file });
}
