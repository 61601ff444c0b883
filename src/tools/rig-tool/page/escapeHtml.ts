const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export const escapeHtml = (text: string): string => text.replace(/[&<>"']/g, (sign) => entities[sign]!);

/** A node's name in left-to-right code type. */
export const nameAsCode = (name: string): string => `<code dir="ltr">${escapeHtml(name)}</code>`;
