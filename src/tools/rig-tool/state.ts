import {
  type AnimationClip,
  type AnimationMixer,
  Euler,
  type Material,
  type Matrix4,
  type Mesh,
  type Object3D,
  type Quaternion,
  type SkeletonHelper,
  type SkinnedMesh,
  type Vector3,
} from 'three';
import type { RetargetDriver } from '#board-kit/rig/retargetDriver.ts';

/** A bone; models without bone objects use plain nodes that are named like bones. */
export type BoneNode = Object3D;

/** World pose of a bone in the model's rest pose. */
export interface RestRecord {
  restWorldPos: Vector3;
  restWorldQ: Quaternion;
}

interface BoneInfo extends RestRecord {
  /** Position in `viewerState.bones`. */
  index: number;
  rest: Quaternion;
  restPos: Vector3;
  restScale: Vector3;
  /** Canonical name, from `normalizeRigBoneName`. */
  norm: string;
  /** Nearest ancestor that is a bone. */
  parentBone: BoneNode | null;
  parentWorldQ: Quaternion;
  /** Inverse world matrix of the parent node. */
  parentInvRest: Matrix4;
  aboveHips: boolean;
  /** Number of vertices on which the bone has a noticeable weight, and the sum of these weights. */
  vcount: number;
  wsum: number;
}

/** The character's own axes in the rest pose. */
export interface BodyFrame {
  up: Vector3;
  right: Vector3;
  fwd: Vector3;
  hips: BoneNode;
  height: number;
  thighLen: number;
  hipsHeight: number;
  /** Radians by which the left (1) and right (-1) arm hang outwards. */
  armDrop: Record<1 | -1, number>;
}

export interface SkinReport {
  totalVerts: number;
  skinnedVerts: number;
  skinnedMeshCount: number;
  influencedBones: number;
  /** The only bone that moves vertices. */
  singleBone: BoneNode | null;
  /** Meshes without a skin that hang under a bone. */
  parentedMeshes: { mesh: Mesh; bone: BoneNode }[];
  needsAutoSkin: boolean;
}

export type AnimationMode = 'walk' | 'run' | 'sit' | 'lie' | 'wave';

/** The game's clips on a copy of the default character, for models whose skeleton does not match. */
interface RigPreview {
  root: Object3D;
  mixer: AnimationMixer;
  bones: BoneNode[];
  rest: Map<BoneNode, RestRecord>;
  skeleton: SkeletonHelper;
  /** Objects that were taken out of the scene for the preview. */
  replaced: Object3D[];
}

interface BoneShape {
  shape: Object3D;
  from: BoneNode;
  to: BoneNode;
}

/** State of the page; without a model most of it is null or empty. */
export interface ModelViewerState {
  model: Object3D | null;
  bones: BoneNode[];
  boneInfo: Map<BoneNode, BoneInfo>;
  skinnedMeshes: SkinnedMesh[];
  /** The meshes that all tools change: the model's own, or those of the automatic skin. */
  meshes: Mesh[];
  /** Each mesh's own material, before x-ray and weight paint. */
  originalMaterials: Map<Mesh, Material | Material[]>;
  skeletonGroup: Object3D | null;
  jointMeshes: { joint: Mesh; bone: BoneNode }[];
  boneShapes: BoneShape[];
  selectedBone: BoneNode | null;
  /** Rotation of the selected bone relative to its base pose. */
  selectedOffset: Euler;
  animMode: AnimationMode | AnimationClip | null;
  /** Rotations that are held while a rest clip is shown. */
  staticPoseRotations: Map<BoneNode, Quaternion> | null;
  clipMixer: AnimationMixer | null;
  clipRetargeter: RetargetDriver | null;
  /** Copy of the game's default character, on which the game's clips play. */
  gameRig: Object3D | null;
  rigPreview: RigPreview | null;
  gameAnimations: AnimationClip[] | null;
  gameAnimationsFailed: boolean;
  animTime: number;
  modelScale: number;
  showBoneNames: boolean;
  labelEls: HTMLElement[];
  modelMeta: { label: string; animCount: number };
  skinReport: SkinReport | null;
  autoSkin: { active: boolean; originals: Mesh[]; generated: SkinnedMesh[] };
  gltfAnimations: AnimationClip[];
  modelHeight: number;
  body: BodyFrame | null;
  animElapsed: number;
  /** The root's own transform, before it was fitted into the view. */
  sourceTransform: { position: Vector3; quaternion: Quaternion; scale: Vector3 } | null;
}

export const viewerState: ModelViewerState = {
  model: null,
  bones: [],
  boneInfo: new Map(),
  skinnedMeshes: [],
  meshes: [],
  originalMaterials: new Map(),
  skeletonGroup: null,
  jointMeshes: [],
  boneShapes: [],
  selectedBone: null,
  selectedOffset: new Euler(),
  animMode: null,
  staticPoseRotations: null,
  clipMixer: null,
  clipRetargeter: null,
  gameRig: null,
  rigPreview: null,
  gameAnimations: null,
  gameAnimationsFailed: false,
  animTime: 0,
  modelScale: 1,
  showBoneNames: false,
  labelEls: [],
  modelMeta: { label: '', animCount: 0 },
  skinReport: null,
  autoSkin: { active: false, originals: [], generated: [] },
  gltfAnimations: [],
  modelHeight: 1.8,
  body: null,
  animElapsed: 0,
  sourceTransform: null,
};

/** What is loaded and where it can be saved. */
export const fileState = {
  /** Number of the newest load; an older one is dropped when it finishes. */
  loadCounter: 0,
  /** "default" or the id of the game character on stage; empty for any other model. */
  currentCharacterId: '',
  /** Entity tag of the character's file on the development server; empty when it came from elsewhere. */
  gameFileRevision: '',
  /** Persian names of the shop's characters by id. */
  characterNames: new Map<string, string>(),
  saveInProgress: false,
  /** Characters that the development server reads and writes. */
  saveableCharacterIds: [] as string[],
};
