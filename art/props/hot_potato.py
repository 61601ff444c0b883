"""The bomb of hot potato, and the garden court in which it is thrown.

blender -b -P art/run.py -- props/hot_potato.py OUT [model ...]
"""

import math
from dataclasses import replace

import numpy as np
from props import toy_model
from props.arena_scenery import BARK, CREAM, GOLD, GRASS, LEAF, SAND, TURQUOISE, UPRIGHT, WHITE, cypress, summer_house
from props.toy_model import Part, Surface
from studio.materials import linear
from studio.outlines import star
from studio.patterns import blend, smooth_step
from studio.shapes import capsule, ellipsoid, lathe, melt, sphere, tube

COBALT, STONE, PETAL, CORAL = '#1d5fa8', '#ffe4b8', '#ff9db5', '#ff6b57'


# ---------------------------------------------------------------- bomb
def bomb():
    """A ball with a worried face, whose fuse ends at (0.06, -0.02, 0.22)."""
    radius = 0.11
    box = lambda x, y, z, reach: (tuple(c - reach for c in (x, y, z)), tuple(c + reach for c in (x, y, z)))

    def on_ball(turn, tilt, out):
        """A point on the ball's front, in degrees to the right and upwards."""
        a, b = math.radians(turn), math.radians(tilt)
        return out * math.sin(a) * math.cos(b), -out * math.cos(a) * math.cos(b), out * math.sin(b)

    neck = lathe([(0, 0), (0.046, 0), (0.046, 0.034), (0, 0.034)], 0.009).at(0, 0, 0.094)
    path = [(0.06 * k**1.5, -0.02 * k, 0.12 + 0.1 * math.sin(k * 1.75)) for k in np.linspace(0, 1, 7)]
    flame = melt(
        sphere(0.02).at(0.06, -0.02, 0.226),
        capsule((0.06, -0.02, 0.23), (0.052, -0.02, 0.284), 0.016, 0.003),
        capsule((0.07, -0.02, 0.226), (0.092, -0.02, 0.258), 0.011, 0.002),
        capsule((0.05, -0.02, 0.226), (0.026, -0.02, 0.25), 0.011, 0.002),
        0.008,
    )
    fuse = [Part(tube(path, 0.0095, 0.004), *box(0.03, 0, 0.17, 0.07), '#f1cf9d', 0.007)]
    face = []
    for side in (1, -1):
        x, y, z = on_ball(19 * side, 6, 0.103)
        face.append(Part(ellipsoid(0.026, 0.014, 0.031).at(x, y, z), *box(x, y, z, 0.04), WHITE, 0.0075))
        x, y, z = on_ball(19 * side + 3, 9, 0.113)
        face.append(Part(ellipsoid(0.013, 0.008, 0.016).at(x, y, z), *box(x, y, z, 0.022), '#1b1740', 0.005))
    mouth = [on_ball(turn, -24 + 3 * (-1) ** i, 0.111) for i, turn in enumerate(np.linspace(-15, 15, 5))]
    face.append(Part(tube(mouth, 0.0045, 0.003), *box(*on_ball(0, -24, 0.111), 0.04), WHITE, 0.005))

    vinyl = lambda parts: toy_model.toy(parts, (UPRIGHT, np.zeros(3)), (0, 0, 1), 0.03)
    return {
        'body': replace(vinyl([Part(sphere(radius), *box(0, 0, 0, 0.13), '#3a3b92', 0.0125)]), glow='#4a1020'),
        'band': replace(vinyl([Part(neck, *box(0, 0, 0.11, 0.06), GOLD, 0.008)]), glow='#5a2c00'),
        'spark': replace(vinyl([Part(flame, *box(0.06, -0.02, 0.245, 0.055), '#ffb52e', 0.0065)]), glow='#ffa21e'),
        'face': vinyl(fuse + face),
    }


# ---------------------------------------------------------------- court
def stone(colour):
    """A little darker than the colour, which would dazzle in the sun."""
    return linear(colour) * 0.76


def around(angle):
    """Turns rows about the vertical axis."""
    cos, sin = math.cos(angle), math.sin(angle)
    return np.array([[cos, sin, 0], [-sin, cos, 0], [0, 0, 1]])


def put(surface, turn, offset=(0, 0, 0)):
    """A copy whose axes are mapped by `turn`, which may scale."""
    facing = surface.normals @ turn
    facing /= np.linalg.norm(facing, axis=1, keepdims=True)
    return replace(surface, points=surface.points @ turn + np.asarray(offset), normals=facing)


def join(surfaces):
    starts = np.cumsum([0] + [len(surface.points) for surface in surfaces[:-1]])
    columns = [np.concatenate([getattr(surface, name) for surface in surfaces]) for name in ('points', 'normals')]
    triangles = np.concatenate([surface.triangles + start for surface, start in zip(surfaces, starts)])
    return Surface(*columns, triangles, colours=np.concatenate([surface.colours for surface in surfaces]))


def flat(points, squares, colours, normals=None):
    up = np.tile([0.0, 0.0, 1.0], (len(points), 1)) if normals is None else normals
    squares = np.asarray(squares)
    triangles = np.concatenate([squares[:, [0, 1, 2]], squares[:, [0, 2, 3]]])
    return Surface(np.asarray(points, float), up, triangles, colours=np.asarray(colours, float))


def inlay(outline, z, colour, x=0.0, y=0.0):
    """A flat piece of stone; its outline is seen from its middle."""
    rim = np.array([(px + x, py + y, z) for px, py in outline])
    count = len(rim)
    points = np.concatenate([[(x, y, z)], rim])
    squares = [(0, 1 + i, 1 + (i + 1) % count, 0) for i in range(count)]
    return flat(points, squares, np.tile(stone(colour), (len(points), 1)))


def band(inner, outer, z, colours, count):
    """A ring of slabs in turning colours."""
    toys = []
    for i in range(count):
        angles = np.linspace(i, i + 1, 3) * 2 * math.pi / count
        rows = [(r * math.cos(a), r * math.sin(a), z) for a in angles for r in (inner, outer)]
        squares = [(0, 1, 3, 2), (2, 3, 5, 4)]
        toys.append(flat(rows, squares, np.tile(stone(colours[i % len(colours)]), (6, 1))))
    return join(toys)


def revolved(profile, count=72):
    """(radius, z, colour) points turned around the middle; corners stay sharp."""
    toys = []
    angles = np.arange(count + 1) * 2 * math.pi / count
    for (r0, z0, _), (r1, z1, colour) in zip(profile, profile[1:]):
        slope = np.array([z0 - z1, r1 - r0]) / math.hypot(r1 - r0, z1 - z0)
        rows = [(r * math.cos(a), r * math.sin(a), z) for a in angles for r, z in ((r0, z0), (r1, z1))]
        normals = [(slope[0] * math.cos(a), slope[0] * math.sin(a), slope[1]) for a in angles for _ in range(2)]
        squares = [(2 * i, 2 * i + 1, 2 * i + 3, 2 * i + 2) for i in range(count)]
        toys.append(flat(rows, squares, np.tile(linear(colour), (len(rows), 1)), np.array(normals)))
    return join(toys)


def mosaic():
    """The stones on which the players stand, around a star."""
    toys = [
        band(3.0, 4.5, 0, ['#ffe9c4', '#ffdca6'], 32),
        band(1.9, 3.0, 0, [STONE, '#ffedcf'], 24),
        band(4.5, 4.58, 0, [GOLD], 32),
        band(4.58, 5.2, 0, [TURQUOISE], 32),
        band(2.96, 3.04, 0.004, [GOLD], 32),
        inlay(star(32, 1.9, 1.9), 0, COBALT),
        inlay(star(16, 1.84, 1.45), 0.006, GOLD),
        inlay(star(16, 1.76, 1.4), 0.012, TURQUOISE),
        inlay(star(8, 1.32, 1.01), 0.018, GOLD),
        inlay(star(8, 1.25, 0.956), 0.024, '#fff0d2'),
        inlay(star(8, 0.8, 0.612), 0.03, COBALT),
        inlay(star(8, 0.42, 0.32), 0.036, GOLD),
    ]
    for i in range(32):
        angle = (i + 0.5) * math.pi / 16
        place = (4.89 * math.cos(angle), 4.89 * math.sin(angle))
        size = 0.2 if i % 2 else 0.13
        toys.append(inlay(star(8, size, size * 0.765), 0.006, '#fff0d2' if i % 2 else GOLD, *place))
    for i in range(16):
        angle = i * math.pi / 8
        place = (3.75 * math.cos(angle), 3.75 * math.sin(angle))
        toys.append(inlay(star(8, 0.44, 0.337, math.degrees(angle)), 0.006, '#f0a878', *place))
        toys.append(inlay(star(8, 0.3, 0.23, math.degrees(angle)), 0.012, '#2fb4bb', *place))
    return join(toys)


def lawn(feet):
    """Grass up to the horizon, darker under the things that stand on it: (x, y, radius)."""
    radii = np.concatenate([np.linspace(5.3, 20, 22), np.geomspace(21.5, 95, 9)])
    count = 96
    angles = np.arange(count) * 2 * math.pi / count
    radius, angle = np.meshgrid(radii, angles, indexing='ij')
    x, y = (radius * np.cos(angle)).ravel(), (radius * np.sin(angle)).ravel()
    radius = radius.ravel()
    round_hills = 3.4 + 2.2 * np.sin(np.arctan2(y, x) * 5 + 1) + 1.3 * np.sin(np.arctan2(y, x) * 11)
    hills = smooth_step(22, 60, radius) * round_hills
    z = -0.14 + hills
    patches = np.sin(x * 1.1 + 1.7 * np.sin(y * 0.6)) * np.sin(y * 0.9 + 1.3 * np.sin(x * 0.5))
    colour = blend(linear('#7cc24c'), linear('#a2d95c'), 0.5 + 0.5 * patches)
    colour = blend(colour, linear('#7fb9a8'), smooth_step(22, 90, radius))
    for fx, fy, reach in feet:
        near = 1 - smooth_step(reach * 0.7, reach * 1.9, np.hypot(x - fx, y - fy))
        colour = colour * (1 - 0.42 * near)[:, None] ** np.array([0.9, 0.8, 1])
    ring = np.arange(count)
    after = (ring + 1) % count
    squares = [
        np.stack([row * count + ring, (row + 1) * count + ring, (row + 1) * count + after, row * count + after], 1)
        for row in range(len(radii) - 1)
    ]
    slope = np.stack([-np.gradient(z.reshape(len(radii), count), radii, axis=0).ravel()] * 2, 1)
    normals = np.concatenate([slope * np.stack([x, y], 1) / radius[:, None], np.ones((len(x), 1))], 1)
    normals /= np.linalg.norm(normals, axis=1, keepdims=True)
    return flat(np.stack([x, y, z], 1), np.concatenate(squares), colour, normals)


def blossom_tree():
    trunk = capsule((0, 0, -0.3), (0.15, 0, 1.9), 0.3, 0.2)
    crown = melt(
        sphere(1.3).at(0.1, 0, 2.8),
        sphere(0.95).at(-0.95, 0.3, 2.4),
        sphere(0.9).at(1.05, -0.3, 2.5),
        sphere(0.85).at(0.2, 0.75, 3.5),
        0.35,
    )
    return [
        Part(trunk, (-0.6, -0.5, -0.8), (0.7, 0.5, 2.3), BARK, 0.22),
        Part(crown, (-2.2, -1.7, 1.1), (2.3, 2.0, 4.7), PETAL, 0.4),
    ]


def flower_bed():
    """Bushes with fat flowers beside the court."""
    bush = melt(*[ellipsoid(0.42, 0.34, 0.3).at(x, 0.06 * (-1) ** i, 0.05) for i, x in enumerate((-0.6, 0, 0.6))], 0.15)
    parts = [Part(bush, (-1.3, -0.6, -0.4), (1.3, 0.6, 0.6), LEAF, 0.17)]
    flowers = [(-0.75, 0.1, 0.3), (-0.35, -0.16, 0.33), (0.05, 0.1, 0.38), (0.45, -0.12, 0.34), (0.8, 0.1, 0.28)]
    for i, place in enumerate(flowers):
        low, high = (tuple(c + reach for c in place) for reach in (-0.2, 0.2))
        parts.append(Part(sphere(0.12).at(*place), low, high, (CORAL, WHITE, GOLD)[i % 3], 0.09))
    return parts


def stands():
    """Two round steps for spectators, and the kerb of the court."""
    return [
        revolved([(5.2, 0, SAND), (5.34, -0.02, '#fff0d2'), (5.4, -0.16, SAND)]),
        revolved(
            [
                (8.7, -0.2, CREAM),
                (8.75, 0.42, CREAM),
                (8.85, 0.5, '#fff7e6'),
                (9.6, 0.5, '#ffe9c4'),
                (9.65, 1.02, TURQUOISE),
                (9.75, 1.1, '#fff7e6'),
                (10.5, 1.1, '#ffe9c4'),
                (10.6, 1.0, SAND),
                (10.7, -0.2, SAND),
            ]
        ),
    ]


ENTRANCE = 6
"""The side from which the camera flies in, which is left open."""


def arena():
    built = lambda parts, reach: toy_model.toy(parts, (np.eye(3), np.zeros(3)), (0, 0, 1), reach)
    house, tree = built(summer_house(0), 1.6), built(blossom_tree(), 1.6)
    tall, small = built([cypress(0, 0, 0, 6.4)], 1.6), built([cypress(0, 0, 0, 4.6)], 1.6)
    bed = built(flower_bed(), 0.5)
    toys, feet = [mosaic(), *stands()], []

    def plant(toy, radius, angle, size, foot, turn=0.0):
        x, y = radius * math.cos(angle), radius * math.sin(angle)
        toys.append(put(toy, around(angle + turn) * size, (x, y, -0.14)))
        feet.append((x, y, foot * size))

    for i in range(8):
        angle = (i + 0.5) * math.pi / 4
        plant(bed, 6.5, angle, 1.0, 0.9, math.pi / 2)
        if i % 2:
            plant(house, 13.2, angle, 1.35, 1.5)
        elif i != ENTRANCE:
            plant(tree, 13.4, angle, 1.25, 1.4, i)
        for side in (-1, 1):
            plant(tall, 12.6, angle + side * 0.24, 1.0, 0.9)
        plant(small, 16.0, angle + 0.39, 1.35, 0.8)
    for i in range(11):
        if math.cos(i * 2.4 - (ENTRANCE + 0.5) * math.pi / 4) > 0.9:
            continue
        plant(tree if i % 3 else small, 21 + 5 * (i * 0.618 % 1), i * 2.4, 1.6 + 0.5 * (i * 0.37 % 1), 1.4, i)
    toys.append(lawn(feet))
    # The game draws the court 1 / 0.3 times as large.
    return {'court': replace(put(join(toys), UPRIGHT * 0.3), roughness=0.7)}


MODELS = {'hot-potato-bomb': bomb, 'arena': arena}


def main(out, *names):
    for name in names or MODELS:
        toy_model.write(f'{out}/{name}.glb', MODELS[name]())
