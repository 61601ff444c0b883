/**
 * Builds elements and icons for the page in one call; `properties` are assigned last, so a
 * className among them replaces the argument.
 */
export function makeElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className = '',
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
): HTMLElementTagNameMap[Tag] {
  return Object.assign(document.createElement(tag), { className }, properties);
}

/**
 * Without this namespace the browser would create unknown HTML elements that draw nothing.
 */
const svg = 'http://www.w3.org/2000/svg';

/** An icon, by the name of its symbol in index.html. */
export function makeIcon(name: string): SVGElement {
  const icon = document.createElementNS(svg, 'svg');
  icon.setAttribute('class', 'icon');
  icon.setAttribute('aria-hidden', 'true');
  const use = document.createElementNS(svg, 'use');
  use.setAttribute('href', `#icon-${name}`);
  icon.append(use);
  return icon;
}
