/** Name of the download for a model that was loaded from a file or an address. */
export function exportFileName(label: string): string {
  const base = (label || 'model')
    .replace(/^.*\//s, '')
    .replace(/\.(glb|gltf)$/i, '')
    .replace(/[^A-Za-z0-9_\-\u0600-\u06ff]+/g, '_');
  return `${base || 'model'}_rigged.glb`;
}
