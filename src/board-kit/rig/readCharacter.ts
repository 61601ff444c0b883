/*
 * Reads a GLB from disk and hands GLTFLoader a rebuilt copy whose JSON chunk has lost its
 * materials and images, while the binary data follows unchanged. A second function copies a node
 * tree recursively into one without bones or skin weights.
 */
import { readFile } from 'node:fs/promises';
import { Mesh, Object3D, SkinnedMesh } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

const models = new URL('../../features/game/table-arena/download/3d-models/', import.meta.url);
const glbMagic = 0x46546c67;

/** Loads a character in tests: meshes and bones without textures, which only browsers can decode. */
export async function readCharacter(name: string) {
  const file = await readFile(new URL(name === 'player' ? 'player.glb' : `skins/${name}_rigged.glb`, models));
  // A GLB has a 12-byte header, then the JSON chunk's length at byte 12 and its type at 16, so the
  // text starts at 20.
  const jsonEnd = 20 + file.readUInt32LE(12);
  const document = JSON.parse(file.toString('utf8', 20, jsonEnd));
  for (const part of ['materials', 'textures', 'images', 'samplers']) delete document[part];
  for (const mesh of document.meshes) for (const primitive of mesh.primitives) delete primitive.material;

  const text = Buffer.from(JSON.stringify(document));
  // Chunk lengths must be multiples of 4, and JSON is padded with spaces: 10 bytes get 2, 12 get
  // none.
  const json = Buffer.concat([text, Buffer.alloc((4 - (text.length % 4)) % 4, ' ')]);
  const head = Buffer.alloc(20);
  for (const [place, value] of [glbMagic, 2, 0, json.length].entries()) head.writeUInt32LE(value, place * 4);
  head.write('JSON', 16, 'latin1');
  const whole = Buffer.concat([head, json, file.subarray(jsonEnd)]);
  whole.writeUInt32LE(whole.length, 8);
  return new GLTFLoader().parseAsync(Uint8Array.from(whole).buffer, '');
}

/** Removes the skeleton: bones become plain nodes, as in an unrigged model. */
export function stripSkin(node: Object3D): Object3D {
  // The geometry is cloned because attributes are deleted from it below, which would otherwise
  // break the skinned original.
  const plain = node instanceof SkinnedMesh ? new Mesh(node.geometry.clone(), node.material) : new Object3D();
  if (plain instanceof Mesh) {
    plain.geometry.deleteAttribute('skinIndex');
    plain.geometry.deleteAttribute('skinWeight');
  }
  plain.name = node.name;
  plain.position.copy(node.position);
  plain.quaternion.copy(node.quaternion);
  plain.scale.copy(node.scale);
  for (const child of node.children) plain.add(stripSkin(child));
  return plain;
}
