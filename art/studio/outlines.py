"""Flat outlines: closed lists of (x, y) points, with distance and rounding functions."""

import math

import numpy as np


def star(count, outer, inner, phase=90):
    """A star with `count` points. The eight-pointed Persian star is star(8, 1, .765)."""
    return [
        (
            (outer if i % 2 == 0 else inner) * math.cos(math.radians(phase + 180 * i / count)),
            (outer if i % 2 == 0 else inner) * math.sin(math.radians(phase + 180 * i / count)),
        )
        for i in range(2 * count)
    ]


def regular(count, radius, phase=0):
    """Regular polygon."""
    return [
        (
            radius * math.cos(math.radians(phase + 360 * i / count)),
            radius * math.sin(math.radians(phase + 360 * i / count)),
        )
        for i in range(count)
    ]


def rectangle(width, height):
    return [(-width / 2, -height / 2), (width / 2, -height / 2), (width / 2, height / 2), (-width / 2, height / 2)]


def arch(width, height, point=0.55, count=9):
    """Pointed arch with its base at y = 0. point 0 = round, 1 = steep."""
    half = width / 2
    shift = half * point
    radius = half + shift
    top = math.sqrt(radius * radius - shift * shift)
    foot = max(height - top, 0)
    stretch = (height - foot) / top
    right = [(half, 0)]
    for i in range(count + 1):
        angle = math.acos(shift / radius) * i / count
        right.append((radius * math.cos(angle) - shift, foot + stretch * radius * math.sin(angle)))
    if foot < 1e-6:
        right = right[1:]
    return right + [(-x, y) for x, y in reversed(right[:-1])]


def arc(centre, radii, start, end, count):
    """Open line along an ellipse; angles in degrees."""
    return [
        (
            centre[0] + radii[0] * math.cos(math.radians(angle)),
            centre[1] + radii[1] * math.sin(math.radians(angle)),
        )
        for angle in np.linspace(start, end, count)
    ]


def rounded(outline, edge, count=9):
    """Rounds every corner; `edge` is one radius or one for each corner."""
    result = []
    edges = edge if hasattr(edge, '__len__') else [edge] * len(outline)
    for i, radius in enumerate(edges):
        corner = np.array(outline[i], float)
        back = np.array(outline[i - 1], float) - corner
        ahead = np.array(outline[(i + 1) % len(outline)], float) - corner
        far_back, far_ahead = np.linalg.norm(back), np.linalg.norm(ahead)
        if far_back < 1e-6 or far_ahead < 1e-6:
            continue
        if radius <= 0 or abs(back[0] * ahead[1] - back[1] * ahead[0]) < 1e-4 * far_back * far_ahead:
            result.append(tuple(corner))
            continue
        start = corner + back * min(radius / far_back, 0.5)
        end = corner + ahead * min(radius / far_ahead, 0.5)
        for share in np.linspace(0, 1, count):
            result.append(tuple(start * (1 - share) ** 2 + 2 * corner * share * (1 - share) + end * share * share))
    return result


def both_sides(profile, edge):
    """(radius, z) points from the bottom of an axis to its top -> closed, rounded outline."""
    edges = list(edge) if hasattr(edge, '__len__') else [edge] * len(profile)
    right = list(profile)
    left = [(-radius, z) for radius, z in reversed(right)]
    left_edges = list(reversed(edges))
    if right[0][0] < 1e-6:
        left, left_edges = left[:-1], left_edges[:-1]
    if right[-1][0] < 1e-6:
        left, left_edges = left[1:], left_edges[1:]
    return rounded(right + left, edges + left_edges)


def outline_distance(x, y, outline):
    """Signed distance to a closed outline."""
    outline = np.array(outline, np.float32)
    nearest = np.full(x.shape, 1e6, np.float32)
    side = np.ones(x.shape, np.float32)
    for i, start in enumerate(outline):
        end = outline[i - 1]
        edge_x, edge_y = end - start
        away_x, away_y = x - start[0], y - start[1]
        square = edge_x * edge_x + edge_y * edge_y
        if square < 1e-12:
            continue
        share = np.clip((away_x * edge_x + away_y * edge_y) / square, 0, 1)
        nearest = np.minimum(nearest, (away_x - edge_x * share) ** 2 + (away_y - edge_y * share) ** 2)
        above, below = y >= start[1], y < end[1]
        left = edge_x * away_y > edge_y * away_x
        side = np.where((above & below & left) | (~above & ~below & ~left), -side, side)
    return side * np.sqrt(nearest)
