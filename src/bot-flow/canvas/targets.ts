/** Keys pressed there belong to the text. */
export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable === true);

/**
 * Parts that can lie inside the pane's element but have their own use for a press.
 */
const paneParts = [
  '.react-flow__node',
  '.react-flow__edge',
  '.react-flow__handle',
  '.react-flow__controls',
  '.react-flow__minimap',
  '.react-flow__panel',
  'button',
  'a',
  'input',
  'textarea',
  'select',
].join();

/**
 * `closest` also looks at ancestors, so a node's card finds the pane around it and is ruled out by
 * the second test.
 */
export const isEmptyPane = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.react-flow__pane') !== null && !target.closest(paneParts);
