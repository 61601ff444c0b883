"""Painted balls of radius 1 around the origin."""

import numpy as np
from studio import materials
from studio.meshes import mesh
from studio.shapes import Shape

GOLDEN = (1 + 5**0.5) / 2


def turned(points):
    """All cyclic permutations, as unit vectors."""
    rows = np.array([np.roll(p, k) for p in points for k in range(3)], float)
    return rows / np.linalg.norm(rows, axis=1, keepdims=True)


PENTAGONS = turned([(0, a, b * GOLDEN) for a in (1, -1) for b in (1, -1)])
HEXAGONS = np.concatenate(
    [
        turned([(0, a * GOLDEN, b / GOLDEN) for a in (1, -1) for b in (1, -1)]),
        np.array([(a, b, c) for a in (1, -1) for b in (1, -1) for c in (1, -1)], float) / 3**0.5,
    ]
)


def painted(name, colours, seam=0.0, groove=None, rough=0.3):
    """colours: points -> linear colours; groove: points -> depth of the seams."""
    shape = Shape(lambda p: np.linalg.norm(p, axis=1) - 1 + (groove(p) if groove else 0))
    return mesh(
        shape,
        name,
        cells=190,
        paint=colours,
        material=materials.toy('#ffffff', paint=True, rough=rough, coat=0.5, glow=0.12),
    )


def patches(p):
    """The panel of the sewn ball in a direction, and the distance to the next one."""
    d = p / np.maximum(np.linalg.norm(p, axis=1, keepdims=True), 1e-6)
    reach = np.concatenate([d @ PENTAGONS.T / 2.32744, d @ HEXAGONS.T / 2.26728], 1) * 2.3
    order = np.sort(reach, 1)
    return reach.argmax(1) < len(PENTAGONS), order[:, -1] - order[:, -2]


def football():
    dark, light, line = (np.array(materials.rgb(c)) for c in ('#2c2a63', '#fbf8ff', '#a9a3d8'))

    def colours(p):
        dark_patch, gap = patches(p)
        c = np.where(dark_patch[:, None], dark, light)
        return np.where((gap < 0.018)[:, None] & ~dark_patch[:, None], line, c)

    return painted('football', colours, groove=lambda p: 0.022 * np.exp(-((patches(p)[1] / 0.02) ** 2)))


def volleyball_paint():
    """Six groups of three curved bands."""
    tones = [np.array(materials.rgb(c)) for c in ('#ffc61f', '#2f86f0', '#fff9ee')]

    def bands(p):
        d = p / np.maximum(np.linalg.norm(p, axis=1, keepdims=True), 1e-6)
        axis = np.abs(d).argmax(1)
        rows = np.arange(len(d))
        across = d[rows, (axis + 1) % 3] / np.abs(d[rows, axis])
        along = d[rows, (axis + 2) % 3] / np.abs(d[rows, axis])
        band = np.clip(((across + 1) * 1.5).astype(int), 0, 2)
        edge = np.minimum(np.abs(((across + 1) * 1.5) % 1 - 0.5) * -1 + 0.5, (1 - np.abs(along)) * 1.5)
        return band, edge

    def colours(p):
        band, _ = bands(p)
        return np.array(tones)[band]

    return painted('volleyball', colours, groove=lambda p: 0.03 * np.exp(-((bands(p)[1] / 0.06) ** 2)))


def colour_ball(colour, striped, spot=True):
    """Billiard ball with a white spot at the front; striped balls are white at both ends."""
    main, white = np.array(materials.rgb(colour)), np.array(materials.rgb('#fffaf0'))

    def colours(p):
        c = np.where((np.abs(p[:, 2]) > 0.52)[:, None] & striped, white, main)
        return np.where((np.hypot(p[:, 0], p[:, 2]) < 0.36)[:, None] & (p[:, 1] < 0)[:, None] & spot, white, c)

    return painted('ball', colours, rough=0.14)
