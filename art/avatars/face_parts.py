"""Parts that all faces share: eyes, smile, soft materials."""

import numpy as np
from studio import materials
from studio.meshes import mesh
from studio.shapes import common, ellipsoid, plane, tube


def toy(colour, **look):
    return materials.toy(colour, **{**dict(rough=0.42, coat=0.22, glow=0.18), **look})


def solid(shape, colour, cells=90, **look):
    return mesh(shape, 'part', cells=cells, material=toy(colour, **look))


def pair(shape, colour, cells=60, **look):
    """The shape is built at +x and mirrored."""
    return mesh(shape.mirror(0), 'pair', cells=cells, material=toy(colour, **look))


def eyes(x=0.27, z=0.0, y=-0.70, size=1.0):
    pair(ellipsoid(0.105 * size, 0.06, 0.145 * size).at(x, y, z), '#261c44', rough=0.15, coat=1, glow=0.1)
    for side in (1, -1):
        spot = ellipsoid(0.038, 0.02, 0.042).at(side * x - 0.035, y - 0.055, z + 0.055)
        mesh(spot, 'shine', cells=24, material=materials.light('#ffffff', 1.2))


def smile(z=-0.31, width=0.20, y=-0.69, laughing=False, line='#7a2f42'):
    if laughing:
        solid(common(ellipsoid(width, 0.07, 0.15).at(0, y + 0.02, z), plane((0, 0, 1), z), 0.03), '#a32b4c')
        return
    path = [(width * t, y + 0.10 * t * t, z - 0.075 * (1 - t * t)) for t in np.linspace(-1, 1, 11)]
    solid(tube(path, 0.026), line, 70)
