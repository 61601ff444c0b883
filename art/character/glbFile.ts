/*
 * Splits a GLB file into its JSON document and its binary data, and gives access to both. `rows`
 * follows an accessor to its buffer view through `bytesOf`, decodes the numbers and cuts them into
 * rows.
 */
import { readFileSync } from 'node:fs';

interface Accessor {
  bufferView: number;
  componentType: number;
  count: number;
  type: string;
  normalized?: boolean;
}
interface Node {
  name: string;
  children?: number[];
  translation?: number[];
  rotation?: number[];
}
interface Clip {
  name: string;
  channels: { sampler: number; target: { node: number; path: string } }[];
  samplers: { input: number; output: number }[];
}
interface Document {
  accessors: Accessor[];
  bufferViews: { byteOffset: number; byteLength: number }[];
  nodes: Node[];
  meshes: { primitives: { attributes: Record<string, number>; indices: number; material: number }[] }[];
  materials: { extras?: Record<string, unknown>; emissiveTexture?: object }[];
  images: { bufferView: number; mimeType: string; uri?: string }[];
  skins: { joints: number[]; inverseBindMatrices: number }[];
  animations?: Clip[];
}

const widths: Record<string, number> = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4, MAT4: 16 };
const arrays = {
  5121: { of: Uint8Array, one: 255 },
  5122: { of: Int16Array, one: 32767 },
  5123: { of: Uint16Array, one: 65535 },
  5125: { of: Uint32Array, one: 1 },
  5126: { of: Float32Array, one: 1 },
};

/** Reads a GLB file without a 3D engine. */
export function readGlb(path: string) {
  const file = readFileSync(path);
  // Byte 12 holds the length of the JSON chunk and byte 16 its type, so the JSON starts at 20; a
  // length of 1000 ends it at 1020.
  const jsonEnd = 20 + file.readUInt32LE(12);
  const document: Document = JSON.parse(file.toString('utf8', 20, jsonEnd));
  // Skips the length and type of the binary chunk, 4 bytes each, because buffer views count from
  // its first data byte.
  const binary = file.subarray(jsonEnd + 8);

  function bytesOf(viewIndex: number): Buffer {
    const { byteOffset, byteLength } = document.bufferViews[viewIndex]!;
    return binary.subarray(byteOffset, byteOffset + byteLength);
  }

  /** Accessor data: one row of numbers for each entry. */
  function rows(index: number): number[][] {
    const accessor = document.accessors[index]!;
    const { of: Numbers, one } = arrays[accessor.componentType as keyof typeof arrays];
    // The copy gets a buffer of its own that starts at 0. The `buffer` of a subarray would span
    // far more than this view.
    const bytes = Uint8Array.from(bytesOf(accessor.bufferView));
    const width = widths[accessor.type]!;
    const values = Array.from(new Numbers(bytes.buffer), (value) =>
      accessor.normalized ? value / one : value,
    );
    return Array.from({ length: accessor.count }, (_, i) => values.slice(i * width, (i + 1) * width));
  }
  return { document, rows, bytesOf, size: file.length };
}
