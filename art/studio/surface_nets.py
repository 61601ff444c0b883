"""Surface nets: converts distances on a grid to points and quads."""

import numpy as np

CORNERS = [np.array(corner) for corner in np.ndindex(2, 2, 2)]


def surface_net(values):
    """One point for each cell that the surface crosses, one quad for each grid edge that it crosses. Points are in
    cells from the grid's first corner; quads face outwards."""
    inside = values < 0
    count = np.array(values.shape)
    corners_inside = sum(
        inside[tuple(slice(first, size - 1 + first) for first, size in zip(corner, count))].astype(np.int8)
        for corner in CORNERS
    )
    cells = np.argwhere((corners_inside > 0) & (corners_inside < 8))
    number = np.full(count, -1, int)
    number[tuple(cells.T)] = np.arange(len(cells))
    return cells + crossing(values, cells), squares(inside, number)


def sampled_net(distance, low, high, step):
    """The surface of distance(points) between two corners, sampled every `step`. A grid that is symmetric in x has a
    plane of cells at x = 0."""
    low, high = np.array(low, float), np.asarray(high, float)
    columns = int(round((high[0] - low[0]) / step / 2)) * 2 + 1
    count = np.array([columns, int((high[1] - low[1]) / step) + 2, int((high[2] - low[2]) / step) + 2])
    if abs(low[0] + high[0]) < 1e-9:
        low[0] = -(columns - 1) / 2 * step
    grid = np.stack(np.meshgrid(*[np.arange(size) for size in count], indexing='ij'), -1).reshape(-1, 3)
    values = [distance(low + grid[first : first + 400000] * step) for first in range(0, len(grid), 400000)]
    points, squares = surface_net(np.concatenate(values).reshape(count))
    return low + points * step, squares


def crossing(values, cells):
    """Average of the points where the surface crosses the edges of each cell."""
    total = np.zeros((len(cells), 3))
    cuts = np.zeros(len(cells))
    for start in CORNERS:
        for axis in range(3):
            if start[axis]:
                continue
            end = start.copy()
            end[axis] = 1
            near, far = values[tuple((cells + start).T)], values[tuple((cells + end).T)]
            cut = (near < 0) != (far < 0)
            share = np.where(cut, near / np.where(cut, near - far, 1), 0)
            total += np.where(cut[:, None], start + share[:, None] * (end - start), 0)
            cuts += cut
    return total / cuts[:, None]


def squares(inside, number):
    """Joins the four cells around every grid edge that has one end inside."""
    result = []
    for axis in range(3):
        first, second = (axis + 1) % 3, (axis + 2) % 3
        low, high = [slice(None)] * 3, [slice(None)] * 3
        low[axis], high[axis] = slice(0, -1), slice(1, None)
        near, far = inside[tuple(low)], inside[tuple(high)]
        one, two = np.eye(3, dtype=int)[first], np.eye(3, dtype=int)[second]
        corners = [one + two, two, 0 * one, one]
        for crossed, order in ((near & ~far, corners), (~near & far, corners[::-1])):
            lines = np.argwhere(crossed)
            lines = lines[(lines[:, first] > 0) & (lines[:, second] > 0)]
            result.append(np.stack([number[tuple((lines - back).T)] for back in order], 1))
    result = np.concatenate(result)
    return result[(result >= 0).all(1)]
