export function updateWireframeOverlays() {}
