/*
 * Computes where a model's bones and skin points are at a moment of a clip. `bonesAt` interpolates
 * the clip's keys, then walks down the skeleton to get world matrices; `bone` reads a position
 * from them, and `lowest` skins every vertex with them. The mesh data is decoded once for each
 * `posable` call, but each query poses the skeleton anew. Positions are relative to the first
 * joint's parent, since nodes above that joint are not applied.
 */
import { Matrix4, Quaternion, Vector3 } from 'three';
import type { readGlb } from './glbFile.ts';

type Model = Pick<ReturnType<typeof readGlb>, 'document' | 'rows'>;

/**
 * Evaluates a model's skin at any moment of a clip, without a renderer. `moves` contains the clips: all people have the
 * same bones in the same order.
 */
export function posable({ document, rows }: Model, moves: Model = { document, rows }) {
  const { nodes } = document;
  const skin = document.skins[0]!;
  const { attributes } = document.meshes[0]!.primitives[0]!;
  const positions = rows(attributes.POSITION!).map(([x, y, z]) => new Vector3(x, y, z));
  const joints = rows(attributes.JOINTS_0!);
  const weights = rows(attributes.WEIGHTS_0!);
  const inverses = rows(skin.inverseBindMatrices).map((values) => new Matrix4().fromArray(values));
  const otherJoints = moves.document.skins[0]!.joints;
  // Gives -1 for an unknown name.
  const number = (bone: string) => nodes.findIndex(({ name }) => name === bone);

  /** World matrices of all nodes. */
  function bonesAt(clipName: string, seconds: number): Matrix4[] {
    const turns = new Map<number, Quaternion>();
    const places = new Map<number, Vector3>();
    const clip = moves.document.animations!.find(({ name }) => name === clipName)!;
    for (const { sampler, target } of clip.channels) {
      const times = moves.rows(clip.samplers[sampler]!.input).flat();
      const values = moves.rows(clip.samplers[sampler]!.output);
      // Finds the key that ends the current interval; at least 1, so that a key always stands
      // before it. With keys at 0, 0.5 and 1, a time of 0.75 gives key 2 and a share of 0.5. The
      // tolerance still finds the last key when rounding puts `seconds` slightly above it.
      // `seconds` must lie within the clip.
      const after = Math.max(
        1,
        times.findIndex((time) => time >= seconds - 1e-6),
      );
      const share = (seconds - times[after - 1]!) / (times[after]! - times[after - 1]!);
      const [from, to] = [values[after - 1]!, values[after]!];
      // The clip's node numbers belong to the other document. The place in its joint list leads to
      // the matching node here, which is why both lists need the same order.
      const node = skin.joints[otherJoints.indexOf(target.node)]!;
      if (target.path === 'rotation') {
        turns.set(node, new Quaternion().fromArray(from).slerp(new Quaternion().fromArray(to), share));
      } else {
        // Translates the pelvis relative to its rest position, scaled to this model's size.
        const own = new Vector3().fromArray(nodes[node]!.translation!);
        const rest = new Vector3().fromArray(moves.document.nodes[target.node]!.translation!);
        const place = new Vector3().fromArray(from).lerp(new Vector3().fromArray(to), share);
        // With a rest height of 1 in the clip's model and 0.9 here, a pelvis at 1.1 comes to 0.1 *
        // 0.9 + 0.9 = 0.99.
        places.set(
          node,
          place
            .sub(rest)
            .multiplyScalar(own.y / rest.y)
            .add(own),
        );
      }
    }
    const world: Matrix4[] = [];
    const one = new Vector3(1, 1, 1);
    const visit = (index: number, above: Matrix4) => {
      const { translation = [0, 0, 0], rotation = [0, 0, 0, 1], children = [] } = nodes[index]!;
      const place = places.get(index) ?? new Vector3().fromArray(translation);
      const turn = (turns.get(index) ?? new Quaternion().fromArray(rotation)).normalize();
      // The parent's matrix goes on the left, so it must be finished before its children are
      // visited.
      world[index] = new Matrix4().compose(place, turn, one).premultiply(above);
      for (const child of children) visit(child, world[index]);
    };
    visit(skin.joints[0]!, new Matrix4());
    return world;
  }

  return {
    /** World position of a bone. */
    bone(name: string, clip: string, seconds: number): Vector3 {
      return new Vector3().setFromMatrixPosition(bonesAt(clip, seconds)[number(name)]!);
    },
    /** Height of the lowest skin point; `bones` limits it to points that they mainly influence. */
    lowest(clip: string, seconds: number, bones?: string[]): number {
      const world = bonesAt(clip, seconds);
      // The inverse bind matrix takes a point from the rest pose into the bone's space, and the
      // world matrix takes it from there to the posed place.
      const matrices = skin.joints.map((joint, i) => world[joint]!.clone().multiply(inverses[i]!));
      const counted = bones?.map((name) => skin.joints.indexOf(number(name)));
      let lowest = Number.POSITIVE_INFINITY;
      for (const [i, position] of positions.entries()) {
        const own = joints[i]!;
        const share = (joint: number, slot: number) => (counted?.includes(joint) ? weights[i]![slot]! : 0);
        // Weights of all listed bones add up: 0.4 for the hand and 0.3 for the finger count as
        // 0.7. If no point qualifies, the result stays infinite.
        if (counted && own.reduce((sum, joint, slot) => sum + share(joint, slot), 0) < 0.6) continue;
        let height = 0;
        for (const [slot, joint] of own.entries()) {
          const weight = weights[i]![slot]!;
          // `applyMatrix4` changes its vector, so each slot needs a fresh copy of the rest
          // position.
          if (weight > 0) height += weight * position.clone().applyMatrix4(matrices[joint]!).y;
        }
        lowest = Math.min(lowest, height);
      }
      return lowest;
    },
  };
}
