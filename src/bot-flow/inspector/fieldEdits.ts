import { conditionLabels, editorConditions, matchModeLabels } from '#rules/bot-flow/vocabulary.ts';
import type { FlowCondition, FlowMatchMode, FlowNodeData } from '#rules/records/botFlow.ts';
import type { SelectOption } from '#ui/fields/SelectField.tsx';

/** Lists are edited as text with one entry a line. */
export const toLines = (texts: string[] = []) => texts.join('\n');
export const fromLines = (text: string) => text.split('\n');

export function appendToken(text: string, token: string): string {
  return text === '' || /\s$/.test(text) ? text + token : `${text} ${token}`;
}

export const appendTokenToLastLine = (texts: string[] = [], token: string): string[] => [
  ...texts.slice(0, -1),
  appendToken(texts.at(-1) ?? '', token),
];

type Places = Partial<Pick<FlowNodeData['trigger.message'], 'onlyInLobby' | 'onlyInGame'>>;

/** Allows or forbids a place; null for the last allowed one, without which the trigger would never act. */
export function allowPlace(places: Places, place: keyof Places, isAllowed: boolean): Places | null {
  const other = place === 'onlyInLobby' ? 'onlyInGame' : 'onlyInLobby';
  return isAllowed || places[other] !== false ? { [place]: isAllowed } : null;
}

export const toggleSlug = (slugs: string[], slug: string): string[] =>
  slugs.includes(slug) ? slugs.filter((other) => other !== slug) : [...slugs, slug];

/** Regular expressions remain only where a node has one already. */
export const matchOptions = (current: FlowMatchMode): SelectOption[] =>
  Object.entries(matchModeLabels)
    .filter(([mode]) => mode !== 'regex' || current === 'regex')
    .map(([value, label]) => ({ value, label }));

/** A condition of an older document is shown, but cannot be chosen again. */
export function conditionOptions(current: FlowCondition): SelectOption[] {
  const offered = editorConditions.map((value) => ({ value, label: conditionLabels[value] }));
  if (offered.some(({ value }) => value === current)) return offered;
  return [{ value: current, label: `${conditionLabels[current]} (شرط قدیمی)`, disabled: true }, ...offered];
}
