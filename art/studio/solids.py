"""Signed distance functions: below zero inside, above zero outside.
Points are rows of x, y, z; results keep their precision. `shapes.py` wraps these functions for shapes that are built
once and placed; models that evaluate many points call them directly.
"""

import numpy as np


def vec(*numbers):
    return np.array(numbers, float)


def length(rows):
    return np.sqrt((rows * rows).sum(-1))


def unit(rows):
    rows = np.asarray(rows, float)
    return rows / np.maximum(np.linalg.norm(rows, axis=-1, keepdims=True), 1e-12)


# ---------------------------------------------------------------- solids
def ellipsoid(points, centre, radii, axes=None):
    """`radii` is one number or three; `axes` holds the directions of the three radii as rows."""
    away = points - np.asarray(centre, points.dtype)
    if axes is not None:
        away = away @ np.asarray(axes).T
    radii = np.broadcast_to(np.asarray(radii, points.dtype), 3)
    near = length(away / radii)
    slope = length(away / (radii * radii))
    return np.where(slope > 1e-9, near * (near - 1) / np.maximum(slope, 1e-9), -radii.min())


def capsule(points, start, end, radius, end_radius=None, flat=None):
    """A capsule. flat=(direction, factor) flattens it along a direction."""
    start = np.asarray(start, points.dtype)
    along = np.asarray(end, points.dtype) - start
    end_radius = radius if end_radius is None else end_radius
    away = points - start
    if flat is not None:
        direction = unit(flat[0])
        away = away + np.outer(away @ direction, direction) * (1 / flat[1] - 1)
        along = along + direction * (along @ direction) * (1 / flat[1] - 1)
    share = np.clip(away @ along / max(along @ along, 1e-12), 0, 1)
    return length(away - share[:, None] * along) - (radius + (end_radius - radius) * share)


def tube(points, path, radii, fillet=0.01):
    """Capsules through several places, smoothly joined."""
    distance = capsule(points, path[0], path[1], radii[0], radii[1])
    for i in range(1, len(path) - 1):
        distance = melt(distance, capsule(points, path[i], path[i + 1], radii[i], radii[i + 1]), fillet)
    return distance


def box(points, centre, half, edge, axes=None):
    """`half` is half of its size along each axis; edges are rounded by `edge`."""
    away = points - np.asarray(centre, points.dtype)
    if axes is not None:
        away = away @ np.asarray(axes, points.dtype).T
    away = np.abs(away) - (np.asarray(half, float) - edge).astype(points.dtype)
    return length(np.maximum(away, 0)) + np.minimum(away.max(-1), 0) - edge


def sleeve(points, start, end, radius, end_radius, edge=0.012, squash=1.0):
    """Cone with flat, rounded ends: sleeves, trouser legs, cuffs. `squash` scales its depth (z)."""
    start = np.asarray(start, float)
    along = np.asarray(end, float) - start
    high = np.linalg.norm(along)
    along = along / high
    away = (points - start) * vec(1, 1, 1 / squash)
    height = away @ along
    reach = length(away - height[:, None] * along)
    share = np.clip(height / high, 0, 1)
    side = reach - (radius + (end_radius - radius) * share) + edge
    top = np.abs(height - high / 2) - high / 2 + edge
    return np.minimum(np.maximum(side, top), 0) + np.sqrt(np.maximum(side, 0) ** 2 + np.maximum(top, 0) ** 2) - edge


# ---------------------------------------------------------------- joining
def melt(first, second, fillet=0.02):
    """Smooth union, with the edge filled."""
    near = np.maximum(fillet - np.abs(first - second), 0) / fillet
    return np.minimum(first, second) - near * near * fillet / 4


def carve(body, tool, fillet=0.01):
    """Smooth difference: the body without the tool."""
    return -melt(-body, tool, fillet)


def common(first, second, fillet=0.01):
    """Smooth intersection."""
    return -melt(-first, -second, fillet)


# ---------------------------------------------------------------- surfaces
def normals(distance, points, reach=1e-3):
    """Surface normals, from four samples around each point."""
    total = 0
    for corner in ((1, -1, -1), (-1, -1, 1), (-1, 1, -1), (1, 1, 1)):
        corner = vec(*corner)
        total = total + corner * distance(points + corner * reach)[:, None]
    return unit(total)


def settle(distance, points, rounds=3, limit=0.01):
    """Moves points onto the surface."""
    for _ in range(rounds):
        points = points - normals(distance, points) * np.clip(distance(points), -limit, limit)[:, None] * 0.9
    return points
