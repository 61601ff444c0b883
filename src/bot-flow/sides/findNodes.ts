/*
 * Searches nodes by the texts in their data, and by the label, key, description and id of the
 * node. Query and texts pass through the same normalizeSearchText, so spelling variants it unifies
 * match each other.
 */
import { normalizeSearchText } from '#rules/bot-flow/searchText.ts';
import { conditionLabels, nodeDescriptors } from '#rules/bot-flow/vocabulary.ts';
import type { FlowNode } from '#rules/records/botFlow.ts';

/** All strings and numbers inside a value. */
export function dataLeafTexts(value: unknown): string[] {
  if (typeof value === 'string' || typeof value === 'number') return [String(value)];
  // Booleans, null and undefined give no text; arrays and objects are searched to any depth.
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(dataLeafTexts) : [];
}

/** The texts by which a node's data are found. */
export function nodeSearchTerms(data: FlowNode['data']): string[] {
  // The label goes first, so it becomes the preview when only the kind or id matches. The
  // condition's key stays searchable as a data text.
  const condition = 'condition' in data ? [conditionLabels[data.condition]] : [];
  return [...condition, ...dataLeafTexts(data)].map((text) => text.trim()).filter(Boolean);
}

export interface FoundNode {
  id: string;
  label: string;
  preview?: string;
}

export function findNodes(nodes: Pick<FlowNode, 'id' | 'type' | 'data'>[], query: string): FoundNode[] {
  const wanted = normalizeSearchText(query);
  if (!wanted) return [];
  const isMatch = (text: string) => normalizeSearchText(text).includes(wanted);
  return nodes.flatMap(({ id, type, data }) => {
    const { label, description } = nodeDescriptors[type];
    const terms = nodeSearchTerms(data);
    const match = terms.find(isMatch);
    if (match === undefined && ![label, type, description, id].some(isMatch)) return [];
    // A query of 4 previews the parameter 4, not the condition's label. A node without texts has
    // no preview.
    return [{ id, label, preview: match ?? terms[0] }];
  });
}
