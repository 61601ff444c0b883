/** Shows the vertices that can be clicked. */
export function updateVertexMarkers() {}
