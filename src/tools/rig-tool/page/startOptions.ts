declare global {
  interface Window {
    AUTO_MODEL_URL?: string;
    AUTO_ANIM?: string;
  }
}

const query = new URLSearchParams(window.location.search);

/** From the address of the page, or from the page that embeds it. */
export const startOptions = {
  /** An address, or "sample". */
  model: query.get('model') || window.AUTO_MODEL_URL || '',
  autoSkin: query.get('autoskin') === '1',
  animation: query.get('anim') || window.AUTO_ANIM || '',
};
