/*
 * Builds a tiny 3D model in memory and lets a page load it like any other game medium.
 * triangleModel describes the geometry, packModel wraps it in the binary container, and
 * serveTestModel answers the page's requests for the manifest and the bundle. The routes must be
 * set before the page asks for either.
 */
import type { Page } from 'playwright-core';

/** Puts a glTF document and its only buffer into a GLB. */
export function packModel(document: object, binary: Buffer): Buffer {
  // A buffer without a uri refers to the binary chunk of the same file.
  const text = Buffer.from(JSON.stringify({ ...document, buffers: [{ byteLength: binary.length }] }));
  // Chunks must end on a multiple of four bytes: 101 bytes of text get three spaces, 104 get none.
  // The binary is not padded, so its length has to fit already, as the triangle's 36 bytes do.
  const json = Buffer.concat([text, Buffer.alloc((4 - (text.length % 4)) % 4, ' ')]);
  const chunk = (type: string, content: Buffer) => {
    const head = Buffer.alloc(8);
    head.writeUInt32LE(content.length, 0);
    head.write(type, 4, 'latin1');
    return Buffer.concat([head, content]);
  };
  const chunks = Buffer.concat([chunk('JSON', json), chunk('BIN\0', binary)]);
  const head = Buffer.alloc(12);
  head.write('glTF', 0, 'latin1');
  head.writeUInt32LE(2, 4);
  // The total includes this header of 12 bytes.
  head.writeUInt32LE(12 + chunks.length, 8);
  return Buffer.concat([head, chunks]);
}

/** A GLB with one triangle, the smallest file that a parser accepts. */
export function triangleModel(): Buffer {
  const corners = Buffer.from(new Float32Array([-1, -1, 0, 1, -1, 0, 0, 1, 0]).buffer);
  const document = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0 }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    accessors: [
      { bufferView: 0, componentType: 5126, count: 3, type: 'VEC3', min: [-1, -1, 0], max: [1, 1, 0] },
    ],
    bufferViews: [{ buffer: 0, byteLength: corners.length }],
  };
  return packModel(document, corners);
}

/** Serves the model as the game medium "test-model.glb", in a normal bundle. */
export async function serveTestModel(page: Page) {
  const model = triangleModel();
  const asset = { key: 'test-model.glb', offset: 0, length: model.length, mime: 'model/gltf-binary' };
  const group = { bundleUrl: 'test-model.bundle', bundleBytes: model.length, assets: [asset] };
  await page.route('**/media/*-manifest*.json', (route) =>
    route.fulfill({ json: { groups: { 'game:test': group } } }),
  );
  await page.route('**/media/test-model.bundle', (route) => route.fulfill({ body: model }));
}
