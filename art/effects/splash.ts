import { writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { type Paint, paintSheet } from './canvas.ts';
import { type Puff, paintPuffs } from './puffs.ts';

const target = resolve(
  import.meta.dirname,
  '../../src/features/game/table-arena/download/3d-models/blood-fx.glb',
);

/** A blot with uneven arms and separate drops. */
const arms = [0.5, 0.36, 0.62, 0.4, 0.54, 0.66, 0.34, 0.58, 0.44];
const blot: Puff[] = [
  { x: 0, y: 0, z: 0, radius: 0.3 },
  ...arms.flatMap((length, i): Puff[] => {
    const angle = (i / arms.length) * 2 * Math.PI + 0.3 * Math.sin(i * 5);
    const at = (distance: number, radius: number): Puff => ({
      x: Math.cos(angle) * distance,
      y: Math.sin(angle) * distance,
      z: 0,
      radius,
    });
    return [
      at(length * 0.6, 0.1),
      at(length, 0.05 + 0.07 * length),
      at(length + 0.25, 0.045 * length + 0.02),
    ];
  }),
];

const paint = paintPuffs(blot, (light): Paint => {
  if (light > 0.975) return [1, 0.86, 0.86, 1];
  const depth = Math.min(1, Math.max(0, (light - 0.25) / 0.6));
  return [0.5 + 0.42 * depth, 0.02 + 0.08 * depth, 0.12 + 0.06 * depth, 1];
});

/** The planes are horizontal in their own coordinates; this rotation makes them vertical. */
const upright = [Math.SQRT1_2, 0, 0, Math.SQRT1_2];
const cards = [
  { size: 0.42, place: [0, 0, 0] },
  { size: 0.2, place: [0.19, 0.13, 0.03] },
  { size: 0.16, place: [-0.2, 0.08, 0.05] },
  { size: 0.18, place: [-0.06, -0.2, 0.04] },
];

const corners = [-0.5, 0, -0.5, 0.5, 0, -0.5, 0.5, 0, 0.5, -0.5, 0, 0.5];

const pad = (bytes: Buffer, filler: number) =>
  Buffer.concat([bytes, Buffer.alloc((4 - (bytes.length % 4)) % 4, filler)]);

function chunk(type: string, content: Buffer): Buffer {
  const head = Buffer.alloc(8);
  head.writeUInt32LE(content.length, 0);
  head.write(type, 4, 'latin1');
  return Buffer.concat([head, content]);
}

/** The splash of a hit in the table arena: planes with a blot of thick paint, facing +z. */
export async function writeSplash() {
  const url = await paintSheet({ width: 256, height: 256, columns: 1, cells: [paint] });
  const picture = Buffer.from(url.split(',')[1] ?? '', 'base64');
  const parts = [
    Buffer.from(new Float32Array(corners).buffer),
    Buffer.from(new Float32Array([0, 1, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0]).buffer),
    Buffer.from(new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]).buffer),
    Buffer.from(new Uint16Array([0, 2, 1, 0, 3, 2]).buffer),
    picture,
  ];

  let end = 0;
  const bufferViews = parts.map((part) => {
    const view = { buffer: 0, byteOffset: end, byteLength: part.length };
    end += Math.ceil(part.length / 4) * 4;
    return view;
  });
  const document = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: cards.map((_, i) => i) }],
    nodes: cards.map(({ size, place }, i) => ({
      name: `Splash${i + 1}`,
      mesh: 0,
      translation: place,
      rotation: upright,
      scale: [size, size, size],
    })),
    meshes: [
      { primitives: [{ attributes: { POSITION: 0, NORMAL: 1, TEXCOORD_0: 2 }, indices: 3, material: 0 }] },
    ],
    materials: [
      {
        name: 'Splash',
        alphaMode: 'BLEND',
        doubleSided: true,
        pbrMetallicRoughness: { baseColorTexture: { index: 0 }, metallicFactor: 0, roughnessFactor: 0.4 },
      },
    ],
    textures: [{ source: 0 }],
    images: [{ bufferView: 4, mimeType: 'image/png' }],
    accessors: [
      {
        bufferView: 0,
        componentType: 5126,
        count: 4,
        type: 'VEC3',
        min: [-0.5, 0, -0.5],
        max: [0.5, 0, 0.5],
      },
      { bufferView: 1, componentType: 5126, count: 4, type: 'VEC3' },
      { bufferView: 2, componentType: 5126, count: 4, type: 'VEC2' },
      { bufferView: 3, componentType: 5123, count: 6, type: 'SCALAR' },
    ],
    bufferViews,
    buffers: [{ byteLength: end }],
  };

  const json = chunk('JSON', pad(Buffer.from(JSON.stringify(document)), 0x20));
  const binary = chunk('BIN\0', Buffer.concat(parts.map((part) => pad(part, 0))));
  const head = Buffer.alloc(12);
  head.write('glTF', 0, 'latin1');
  head.writeUInt32LE(2, 4);
  head.writeUInt32LE(12 + json.length + binary.length, 8);
  await writeFile(target, Buffer.concat([head, json, binary]));
}
