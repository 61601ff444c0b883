"""What surrounds the arena's floating platform: rocks with gardens on top, clouds, and the lanterns at its corners.

blender -b -P art/run.py -- props/arena_scenery.py OUT [model ...]
"""

import numpy as np
from props import toy_model
from props.toy_model import Part
from studio.outlines import arch, regular, star
from studio.shapes import capsule, carve, common, cylinder, ellipsoid, lathe, melt, plane, prism, sphere, torus

# Built with z upwards, in the game's units.
UPRIGHT = np.array([[1, 0, 0], [0, 0, -1], [0, 1, 0]])

SAND, CLAY, GRASS, LEAF, CREAM = '#f0b98c', '#d98a6c', '#8fca52', '#2f9a68', '#fff0d2'
TURQUOISE, GOLD, WHITE, BARK = '#19b8c4', '#ffc233', '#ffffff', '#a0624a'


def rock(layers, seed):
    """Stones stacked from z = 0: (radius, height) of each. Returns the parts and the height of the top."""
    dice = np.random.RandomState(seed)
    parts, z = [], 0
    for number, (radius, height) in enumerate(layers):
        x, y = dice.uniform(-0.14, 0.14, 2) * radius
        stone = prism(regular(7, radius), height + 0.5, 0.5).turn(*dice.uniform(-4, 4, 2), dice.uniform(0, 51))
        reach = radius + 0.9
        parts.append(
            Part(
                stone.at(x, y, z + height / 2),
                (x - reach, y - reach, z - 0.9),
                (x + reach, y + reach, z + height + 0.9),
                (SAND, CLAY)[number % 2],
                0.68 if number == len(layers) - 1 else 1.1,
            )
        )
        z += height
    return parts, z


def lawn(radius, z):
    turf = melt(cylinder(radius, 0.7, 0.33), ellipsoid(radius * 0.8, radius * 0.7, 0.55).at(0, 0, 0.5), 0.5)
    reach = radius + 0.3
    return Part(turf.at(0, 0, z - 0.1), (-reach, -reach, z - 0.4), (reach, reach, z + 1.4), GRASS, 0.48)


def cypress(x, y, z, height):
    width = height * 0.17
    crown = lathe(
        [(0, 0), (width * 0.75, height * 0.03), (width, height * 0.28), (width * 0.62, height * 0.66), (0, height)],
        width * 0.5,
    )
    reach = width + height * 0.14
    low, high = (x - reach, y - reach, z - 0.4), (x + reach, y + reach, z + height * 1.14)
    return Part(crown.at(x, y, z), low, high, LEAF, height * 0.06)


def grove():
    parts, top = rock([(3.0, 3.6), (2.5, 3.2), (2.2, 3.0), (2.5, 2.2)], 3)
    parts += [lawn(2.5, top), cypress(-0.7, 0.3, top + 0.9, 4.6), cypress(0.75, 0.75, top + 0.8, 3.3)]
    parts += [cypress(0.5, -1.0, top + 0.7, 2.4)]
    return parts


def summer_house(z):
    """White, with a ribbed dome, standing at height z."""
    gate = prism(arch(1.15, 1.8), 5, 0.04).turn(90)
    house = cylinder(1.32, 2.3, 0.12)
    for turn in (0, 90):
        house = carve(house, gate.turn(z=turn).at(0, 0, 0.12), 0.06)
    house = melt(house, cylinder(1.55, 0.3, 0.12), 0.05)
    dome = lathe([(0, 0), (1.18, 0), (1.36, 0.55), (0.85, 1.45), (0, 2.1)], [0, 0.1, 0.6, 0.6, 0.05]).flute(12, 0.1)
    box = lambda reach, low, high: ((-reach, -reach, z + low), (reach, reach, z + high))
    return [
        Part(house.at(0, 0, z), *box(1.8, -0.3, 2.6), CREAM, 0.2),
        Part(torus(1.3, 0.14).at(0, 0, z + 2.36), *box(1.7, 2.0, 2.7), GOLD, 0.15),
        Part(dome.at(0, 0, z + 2.42), *box(1.6, 2.2, 4.9), TURQUOISE, 0.25),
        Part(sphere(0.2).at(0, 0, z + 4.6), *box(0.4, 4.2, 5.0), GOLD, 0.1),
    ]


def pavilion():
    parts, top = rock([(3.4, 3.4), (2.9, 3.4), (2.5, 2.6), (2.9, 2.4)], 8)
    parts.append(lawn(2.9, top))
    parts += summer_house(top + 0.85)
    parts += [cypress(-2.0, 0.9, top + 0.55, 3.0), cypress(-1.9, -1.1, top + 0.55, 2.2)]
    return parts


def orchard():
    """A round tree on a lower, wider rock."""
    parts, top = rock([(3.7, 3.0), (3.0, 2.8), (3.3, 2.4)], 5)
    z = top + 0.8
    trunk = capsule((0, 0, z - 0.3), (0.15, 0, z + 1.7), 0.3, 0.2)
    crown = melt(
        sphere(1.3).at(0.1, 0, z + 2.6),
        sphere(0.95).at(-0.95, 0.3, z + 2.2),
        sphere(0.9).at(1.05, -0.3, z + 2.3),
        sphere(0.85).at(0.2, 0.75, z + 3.35),
        0.35,
    )
    blossom = '#ff9db5'
    parts += [
        lawn(3.3, top),
        Part(trunk, (-0.5, -0.5, z - 0.7), (0.7, 0.5, z + 2.1), BARK, 0.2),
        Part(crown, (-2.2, -1.7, z + 0.9), (2.3, 2.0, z + 4.5), blossom, 0.38),
        Part(ellipsoid(0.75, 0.6, 0.5).at(-1.9, -1.2, z), (-2.9, -2.0, z - 0.7), (-0.9, -0.4, z + 0.8), LEAF, 0.25),
        Part(ellipsoid(0.5, 0.5, 0.4).at(1.9, 1.3, z), (1.2, 0.6, z - 0.6), (2.6, 2.0, z + 0.7), LEAF, 0.22),
    ]
    return parts


def cloud():
    puffs = [(0, 0, 0.9, 1.25), (1.35, 0.2, 0.5, 1.0), (-1.3, -0.2, 0.55, 1.1)]
    puffs += [(2.5, 0, 0.2, 0.75), (-2.6, 0.1, 0.25, 0.85)]
    round_top = melt(*[sphere(radius).at(x, y, z) for x, y, z, radius in puffs], 0.25)
    shape = melt(common(round_top, plane((0, 0, -1), 0.1), 0.35), ellipsoid(3.1, 1.0, 0.35), 0.3)
    return [Part(shape, (-4.0, -1.9, -0.8), (3.8, 1.9, 2.6), WHITE, 0.43)]


def lantern():
    """Stands beside a corner of the platform; its light is 1.5 above the ground."""
    post = melt(cylinder(0.24, 0.3, 0.08), cylinder(0.1, 1.25, 0.03), 0.1)
    foot = melt(cylinder(0.42, 0.7, 0.12), ellipsoid(0.3, 0.3, 0.35), 0.15)
    roof = lathe([(0, 0), (0.36, 0), (0.28, 0.18), (0, 0.5)], 0.05).flute(8, 0.08)
    cage = prism(star(8, 0.27, 0.21), 0.12, 0.03)
    box = lambda reach, low, high: ((-reach, -reach, low), (reach, reach, high))
    return [
        Part(foot.at(0, 0, -0.7), *box(0.6, -1.3, 0.2), CREAM, 0.17),
        Part(post.at(0, 0, -0.1), *box(0.4, -0.3, 1.4), TURQUOISE, 0.11),
        Part(cage.at(0, 0, 1.2), *box(0.4, 1.0, 1.4), GOLD, 0.09),
        Part(sphere(0.24).at(0, 0, 1.46), *box(0.4, 1.1, 1.8), '#fff3b8', 0.11),
        Part(roof.at(0, 0, 1.64), *box(0.5, 1.5, 2.3), GOLD, 0.1),
    ]


MODELS = {
    'rock-grove': (grove, 1.6),
    'rock-pavilion': (pavilion, 1.6),
    'rock-orchard': (orchard, 1.6),
    'cloud': (cloud, 2.5),
    'lantern': (lantern, 0.3),
}


def main(out, *names):
    for name in names or MODELS:
        build, reach = MODELS[name]
        toy_model.write(f'{out}/{name}.glb', {name: toy_model.toy(build(), (UPRIGHT, np.zeros(3)), (0, 0, 1), reach)})
