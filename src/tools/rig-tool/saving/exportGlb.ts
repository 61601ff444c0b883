export function wireExport() {}
