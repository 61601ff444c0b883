/**
 * Rewrites a GLB so that its clips take less space, and returns the given buffer as it is when
 * there are no clips. The JSON chunk is parsed and each buffer view becomes a byte array; samplers
 * with equal times are pointed at one accessor, and rotations become 16-bit integers. Accessors
 * and views are then renumbered from what meshes, skins, clips and images refer to, which drops
 * the duplicates. Last, offsets and lengths are computed anew and everything is written to a new
 * buffer; the input bytes stay unchanged.
 */
interface Accessor {
  bufferView: number;
  componentType: number;
  normalized?: boolean;
  min?: number[];
  max?: number[];
}

interface BufferView {
  byteOffset: number;
  byteLength: number;
}

interface GltfDocument {
  accessors?: Accessor[];
  bufferViews?: BufferView[];
  buffers?: { byteLength: number }[];
  animations?: {
    samplers: { input: number; output: number; interpolation?: string }[];
    channels: { sampler: number; target: { path: string } }[];
  }[];
  meshes?: { primitives: { attributes: Indices; indices?: number; targets?: Indices[] }[] }[];
  skins?: { inverseBindMatrices?: number }[];
  images?: { bufferView?: number }[];
}

type Indices = Record<string, number>;

/**
 * A GLB opens with 12 bytes that end in the total length; each chunk then has 8 bytes, its length
 * and its type, before its data.
 */
const headerLength = 12;
const chunkHeaderLength = 8;
const shortType = 5122;
/**
 * Rounds up to a multiple of 4: 5 becomes 8, and 8 stays 8.
 */
const padded = (length: number) => Math.ceil(length / 4) * 4;

/** Numbers the entries in use anew, in the order in which they are first asked for. */
function createRenumbering<Entry>(entries: readonly Entry[]) {
  const kept: Entry[] = [];
  const numbers = new Map<number, number>();
  const numberOf = (old: number) => {
    // push returns the new length, so one less is the new index. Asking for 7, 2 and 7 gives 0, 1
    // and 0, and keeps two entries.
    if (!numbers.has(old)) numbers.set(old, kept.push(entries[old]!) - 1);
    return numbers.get(old)!;
  };
  return { kept, numberOf };
}

/** Rotations are between -1 and 1, so 16 bits are precise enough. */
const toShorts = (values: Float32Array) => Int16Array.from(values, (value) => Math.round(value * 32767));

/** Makes the clips of an exported GLB smaller: tracks share their times, and rotations take half the space. */
export function packClips(glb: ArrayBuffer): ArrayBuffer {
  const header = new DataView(glb);
  const jsonLength = header.getUint32(headerLength, true);
  const jsonStart = headerLength + chunkHeaderLength;
  const document: GltfDocument = JSON.parse(
    new TextDecoder().decode(new Uint8Array(glb, jsonStart, jsonLength)),
  );
  const { accessors = [], bufferViews = [], animations = [] } = document;
  if (animations.length === 0) return glb;

  const binaryStart = jsonStart + jsonLength + chunkHeaderLength;
  const contents = bufferViews.map(
    ({ byteOffset, byteLength }) => new Uint8Array(glb, binaryStart + byteOffset, byteLength),
  );
  const sameTimes = new Map<string, number>();
  for (const { samplers, channels } of animations) {
    for (const sampler of samplers) {
      // The joined bytes are the key, so inputs are merged only if they match byte for byte; the
      // first one found serves them all.
      const times = contents[accessors[sampler.input]!.bufferView]!.join();
      if (!sameTimes.has(times)) sameTimes.set(times, sampler.input);
      sampler.input = sameTimes.get(times)!;
      // Only times need their limits.
      delete accessors[sampler.output]!.min;
      delete accessors[sampler.output]!.max;
    }
    for (const { sampler, target } of channels) {
      const { output, interpolation } = samplers[sampler]!;
      const accessor = accessors[output]!;
      // The tangents of a spline can be larger than 1.
      if (target.path !== 'rotation' || interpolation === 'CUBICSPLINE') continue;
      // Samplers can share an accessor; converting it a second time would read shorts as floats.
      if (accessor.componentType === shortType) continue;
      // slice gives the view a buffer of its own; without it, buffer would be the whole GLB.
      const values = new Float32Array(contents[accessor.bufferView]!.slice().buffer);
      contents[accessor.bufferView] = new Uint8Array(toShorts(values).buffer);
      accessor.componentType = shortType;
      // Makes readers divide by 32767: 0.5 is stored as 16384 and read back as about 0.500015.
      accessor.normalized = true;
    }
  }

  // Each accessor index below has to pass through numberOf, which both keeps the entry and gives
  // its new number; a skipped one would point at the wrong entry.
  const used = createRenumbering(accessors);
  const renumber = (indices: Indices) => {
    for (const [name, index] of Object.entries(indices)) indices[name] = used.numberOf(index);
  };
  for (const primitive of (document.meshes ?? []).flatMap(({ primitives }) => primitives)) {
    renumber(primitive.attributes);
    for (const target of primitive.targets ?? []) renumber(target);
    if (primitive.indices !== undefined) primitive.indices = used.numberOf(primitive.indices);
  }
  for (const skin of document.skins ?? []) {
    if (skin.inverseBindMatrices !== undefined) {
      skin.inverseBindMatrices = used.numberOf(skin.inverseBindMatrices);
    }
  }
  for (const sampler of animations.flatMap(({ samplers }) => samplers)) {
    sampler.input = used.numberOf(sampler.input);
    sampler.output = used.numberOf(sampler.output);
  }
  const views = createRenumbering(bufferViews.map((view, i) => ({ view, content: contents[i]! })));
  // Views are asked for by kept accessors only, so the accessors must all be numbered before this.
  for (const accessor of used.kept) accessor.bufferView = views.numberOf(accessor.bufferView);
  for (const image of document.images ?? []) {
    if (image.bufferView !== undefined) image.bufferView = views.numberOf(image.bufferView);
  }

  let binaryLength = 0;
  for (const { view, content } of views.kept) {
    // The offset advances by the padded length while byteLength keeps the real one: views of 6 and
    // 10 bytes start at 0 and 8 and take 20 bytes together.
    view.byteOffset = binaryLength;
    view.byteLength = content.length;
    binaryLength += padded(content.length);
  }
  document.accessors = used.kept;
  document.bufferViews = views.kept.map(({ view }) => view);
  document.buffers = [{ byteLength: binaryLength }];
  const json = new TextEncoder().encode(JSON.stringify(document));
  const newBinaryStart = jsonStart + padded(json.length) + chunkHeaderLength;
  const packed = new Uint8Array(newBinaryStart + binaryLength);
  packed.set(new Uint8Array(glb, 0, jsonStart));
  // GLB pads its JSON with blanks, so they are laid down first and the text is written over them;
  // gaps in the binary part stay zero.
  packed.fill(0x20, jsonStart, newBinaryStart - chunkHeaderLength);
  packed.set(json, jsonStart);
  packed.set(
    new Uint8Array(glb, binaryStart - chunkHeaderLength, chunkHeaderLength),
    newBinaryStart - chunkHeaderLength,
  );
  for (const { view, content } of views.kept) packed.set(content, newBinaryStart + view.byteOffset);
  const newHeader = new DataView(packed.buffer);
  newHeader.setUint32(8, packed.length, true);
  newHeader.setUint32(headerLength, padded(json.length), true);
  newHeader.setUint32(newBinaryStart - chunkHeaderLength, binaryLength, true);
  return packed.buffer;
}
