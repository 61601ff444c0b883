/*
 * Maps each kind of flow node to four colours, as plain hex strings. Being a `Record` over the
 * kinds, the table fails the type check when a kind is added without colours.
 */
import type { FlowNodeKind } from '#rules/records/botFlow.ts';

export interface NodeColors {
  face: string;
  border: string;
  handle: string;
  text: string;
}

const white = '#ffffff';
/**
 * Dark text for the bright amber and orange faces, on which white would be hard to read; the other
 * kinds use white.
 */
const ink = '#1c1917';
/**
 * Shared by the two random kinds, so a change here recolours both of them.
 */
const violet: NodeColors = { face: '#7c3aed', border: '#a78bfa', handle: '#c4b5fd', text: white };

export const nodeColors: Record<FlowNodeKind, NodeColors> = {
  'trigger.message': { face: '#0369a1', border: '#38bdf8', handle: '#7dd3fc', text: white },
  'trigger.skipMessage': { face: '#57534e', border: '#a8a29e', handle: '#d6d3d1', text: white },
  'trigger.join': { face: '#0f766e', border: '#2dd4bf', handle: '#5eead4', text: white },
  'trigger.insult': { face: '#be123c', border: '#fb7185', handle: '#fda4af', text: white },
  'action.say': { face: '#047857', border: '#34d399', handle: '#6ee7b7', text: white },
  'action.command': { face: '#f59e0b', border: '#fde68a', handle: '#fcd34d', text: ink },
  'action.wait': { face: '#475569', border: '#94a3b8', handle: '#cbd5e1', text: white },
  'action.random': violet,
  'action.ai': { face: '#4338ca', border: '#818cf8', handle: '#a5b4fc', text: white },
  'info.ai': { face: '#404040', border: '#a3a3a3', handle: '#a3a3a3', text: white },
  'action.stop': { face: '#b91c1c', border: '#f87171', handle: '#fca5a5', text: white },
  'control.if': { face: '#f97316', border: '#fed7aa', handle: '#fdba74', text: ink },
  'control.random': violet,
  'control.loop': { face: '#0e7490', border: '#22d3ee', handle: '#67e8f9', text: white },
};
