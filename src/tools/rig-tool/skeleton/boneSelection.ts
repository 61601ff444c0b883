import type { BoneNode } from '../state.ts';

export function selectBone(_bone: BoneNode | null) {}

export function wireBoneSelection() {}
