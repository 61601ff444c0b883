/** Triangles are looked up by squares of this many pixels. */
const cellSize = 4;

/** Flat triangles, three corners each, as numbers of points whose places are in `x` and `y`. */
interface FlatTriangles {
  x: Float64Array;
  y: Float64Array;
  /** Points that no triangle can use have the value 0. */
  isUsable: Uint8Array;
  corners: Uint32Array;
}

interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Sorts triangles into squares, to find those around a point without going through all. */
export function createTriangleGrid({ x, y, isUsable, corners }: FlatTriangles, area: Area) {
  const columns = Math.ceil(area.width / cellSize);
  const rows = Math.ceil(area.height / cellSize);
  const columnOf = (place: number) => Math.floor((place - area.left) / cellSize);
  const rowOf = (place: number) => Math.floor((place - area.top) / cellSize);

  const forEachEntry = (visit: (cell: number, triangle: number) => void) => {
    for (let triangle = 0; triangle < corners.length; triangle += 3) {
      const a = corners[triangle]!;
      const b = corners[triangle + 1]!;
      const c = corners[triangle + 2]!;
      if (!isUsable[a] || !isUsable[b] || !isUsable[c]) continue;
      const left = Math.max(columnOf(Math.min(x[a]!, x[b]!, x[c]!)), 0);
      const right = Math.min(columnOf(Math.max(x[a]!, x[b]!, x[c]!)), columns - 1);
      const top = Math.max(rowOf(Math.min(y[a]!, y[b]!, y[c]!)), 0);
      const bottom = Math.min(rowOf(Math.max(y[a]!, y[b]!, y[c]!)), rows - 1);
      for (let row = top; row <= bottom; row += 1) {
        for (let column = left; column <= right; column += 1) visit(row * columns + column, triangle);
      }
    }
  };

  // The triangles of cell n lie in `sorted` from starts[n] to starts[n + 1].
  const starts = new Uint32Array(columns * rows + 1);
  forEachEntry((cell) => {
    starts[cell + 1]! += 1;
  });
  for (let cell = 0; cell < columns * rows; cell += 1) starts[cell + 1]! += starts[cell]!;
  const next = starts.slice();
  const sorted = new Uint32Array(starts.at(-1)!);
  forEachEntry((cell, triangle) => {
    sorted[next[cell]!] = triangle;
    next[cell]! += 1;
  });

  /** Triangles that may cover a point, as places of their first corner. */
  return (pointX: number, pointY: number): Uint32Array => {
    const column = columnOf(pointX);
    const row = rowOf(pointY);
    if (column < 0 || row < 0 || column >= columns || row >= rows) return sorted.subarray(0, 0);
    const cell = row * columns + column;
    return sorted.subarray(starts[cell], starts[cell + 1]);
  };
}
