"""Trees, flowers and stones of the gardens."""

import math

from studio import materials
from studio.meshes import mesh
from studio.shapes import box, capsule, ellipsoid, melt, sphere


def leaves(colour, foot):
    return materials.toy(colour, foot, rough=0.55, coat=0.1, glow=0.35)


def cypress(colour, foot, cells=60):
    shape = melt(ellipsoid(0.27, 0.27, 0.72).at(0, 0, 0.86), capsule((0, 0, 1.2), (0, 0, 1.75), 0.14, 0.03), 0.3)
    return mesh(shape, 'cypress', cells=cells, material=leaves(colour, foot))


def crown(colour, foot):
    """The foliage of a round tree."""
    balls = [
        sphere(0.42).at(0, 0, 0.78),
        sphere(0.3).at(0.28, 0.05, 0.62),
        sphere(0.3).at(-0.27, 0.0, 0.66),
        sphere(0.26).at(0.02, -0.2, 0.55),
    ]
    return mesh(melt(*balls, 0.1), 'tree', cells=60, material=leaves(colour, foot))


def rock(material):
    shape = melt(box(0.5, 0.4, 0.36, 0.12).turn(8, 5, 20), box(0.3, 0.3, 0.25, 0.09).at(0.28, -0.1, -0.03), 0.08)
    return mesh(shape, 'rock', cells=50, material=material)


def petals(size, reach, height):
    balls = [sphere(size).at(reach * math.cos(i * 1.2566), reach * math.sin(i * 1.2566), height) for i in range(5)]
    return melt(*balls, 0.02)


def flower(shape, colour, cells):
    return mesh(shape, 'flower', cells=cells, material=materials.toy(colour, colour, glow=0.2))
