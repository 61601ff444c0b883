"""Football discs, seen from above, with faces that look right in any rotation.
blender -b -P art/run.py -- games/discs.py OUT [kind ...]
"""

import math

import numpy as np
from mathutils import Matrix
from studio import materials, scene
from studio.meshes import mesh, rounded_box, turned
from studio.objects import group, place, pose
from studio.outlines import regular, rounded, star
from studio.shapes import capsule, common, ellipsoid, melt, plane, prism, tube


def flat(colour, foot=None):
    """Matt, so that the light from above causes no grey reflection on the face."""
    return materials.toy(colour, foot or colour, rough=0.7, coat=0, glow=0.05)


def relief(outline, colour, height=0, size=1, x=0, y=0, turn=0, edge=0.025):
    points = [(px * size, py * size) for px, py in outline]
    return place(mesh(prism(points, 0.1, edge), 'relief', cells=120, material=flat(colour)), x, y, height, (0, 0, turn))


def rosette(outer, inner):
    def draw():
        relief(star(8, 0.52, 0.39), outer)
        relief(star(8, 0.28, 0.21), inner, 0.03)
        place(mesh(ellipsoid(0.1, 0.1, 0.05), 'stud', cells=40, material=materials.gold()), z=0.08)

    return draw


def five_star(colour, inner):
    def draw():
        relief(star(5, 0.6, 0.31), colour, edge=0.05)
        relief(star(5, 0.33, 0.17), inner, 0.03)

    return draw


def pixel_galaxy():
    """Two spiral arms of square lights around a bright core."""
    dot, colours = 0.088, [flat(c) for c in ('#fffbe0', '#ffc2f2', '#d07dff', '#7a8dff', '#4fd8ff')]
    for cx in range(-7, 8):
        for cy in range(-7, 8):
            x, y = cx * dot, cy * dot
            radius, angle = math.hypot(x, y), math.atan2(y, x)
            if radius > 0.63:
                continue
            arm = math.cos(2 * (angle - 5.2 * radius**0.8))
            if radius < 0.12 or arm > 0.35 + radius * 0.55:
                place(
                    rounded_box(dot * 0.9, dot * 0.9, 0.1, 0.014, material=colours[min(4, int(radius * 8))]),
                    x,
                    y,
                    0.02 - radius * 0.03,
                )
            elif (cx * 7 + cy * 13) % 11 == 0:
                place(rounded_box(0.036, 0.036, 0.1, 0.008, material=colours[0]), x, y, -0.01)


def rook():
    """A dark castle tower on the face, with a long shadow falling over the red."""
    tower = [
        (-0.36, -0.5),
        (0.36, -0.5),
        (0.36, -0.34),
        (0.24, -0.26),
        (0.2, 0.12),
        (0.34, 0.2),
        (0.34, 0.5),
        (0.2, 0.5),
        (0.2, 0.36),
        (0.08, 0.36),
        (0.08, 0.5),
        (-0.08, 0.5),
        (-0.08, 0.36),
        (-0.2, 0.36),
        (-0.2, 0.5),
        (-0.34, 0.5),
        (-0.34, 0.2),
        (-0.2, 0.12),
        (-0.24, -0.26),
        (-0.36, -0.34),
    ]
    relief([(px + 0.07, py - 0.07) for px, py in tower], '#8f1433', -0.02)
    relief(tower, '#2b2148', 0.03)


def hexagons():
    for i in range(7):
        angle = math.radians(60 * i)
        x, y = (0, 0) if i == 6 else (0.385 * math.cos(angle), 0.385 * math.sin(angle))
        relief(regular(6, 0.2, 30), '#9fe4ff' if i == 6 else '#2f9df5', x=x, y=y)
        relief(regular(6, 0.11, 30), '#2f9df5' if i == 6 else '#7fd0ff', 0.025, x=x, y=y)


def capsule_emblem():
    half = flat('#f4f9ff'), flat('#27b4f5', '#1d74e0')
    for side, material in zip((1, -1), half):
        part = common(capsule((-0.3, 0, 0), (0.3, 0, 0), 0.24), plane((-side, 0, 0), -0.012), 0.02)
        place(mesh(part.stretch(1, 1, 0.45), 'capsule', cells=120, material=material), z=0.0, turn=(0, 0, 35))


def lines():
    for i, colour in enumerate(('#bfeaff', '#49b6fa', '#f4fbff', '#49b6fa', '#bfeaff')):
        x = (i - 2) * 0.235
        length = 2 * math.sqrt(0.6**2 - x * x)
        place(rounded_box(0.13, length, 0.1, 0.05, material=flat(colour)), x, 0, 0.0, (0, 0, 0))


def kitten():
    """A cat's face drawn with glowing tubes."""
    pink, cyan = materials.toy('#ff5fd2', '#ff5fd2', emit=0.7), materials.toy('#4ff2ff', '#4ff2ff', emit=0.7)
    outline = [
        (-0.42, 0.5),
        (-0.18, 0.3),
        (0.18, 0.3),
        (0.42, 0.5),
        (0.46, 0.0),
        (0.3, -0.3),
        (0, -0.4),
        (-0.3, -0.3),
        (-0.46, 0),
    ]
    points = rounded(outline, 0.12)
    mesh(tube([(x, y, 0) for x, y in points + points[:1]], 0.036), 'face', cells=190, material=pink)
    mesh(
        tube([(x, 0.04 + 0.09 * math.sin((x + 0.1) / 0.2 * math.pi), 0) for x in np.linspace(-0.1, 0.1, 9)], 0.033)
        .at(0.2, 0, 0)
        .mirror(0),
        'eyes',
        cells=110,
        material=cyan,
    )
    mesh(
        melt(
            capsule((-0.035, -0.08, 0), (0.035, -0.08, 0), 0.032),
            tube([(0, -0.09, 0), (0, -0.15, 0), (0.09, -0.2, 0)], 0.022).mirror(0),
            0.01,
        ),
        'nose',
        cells=80,
        material=cyan,
    )
    mesh(
        melt(
            capsule((0.36, -0.07, 0), (0.6, -0.02, 0), 0.018), capsule((0.35, -0.16, 0), (0.57, -0.2, 0), 0.018), 0.001
        ).mirror(0),
        'whiskers',
        cells=200,
        material=cyan,
    )


def eye():
    for radius, colour, height in (
        (0.62, '#fff4e2', 0),
        (0.43, '#8a5230', 0.03),
        (0.36, '#c98243', 0.05),
        (0.2, '#2b1b2e', 0.07),
    ):
        relief(regular(48, radius), colour, height)
    for i in range(14):
        angle = math.radians(i * 360 / 14)
        place(
            rounded_box(0.1, 0.026, 0.1, 0.01, material=flat('#8a5230')),
            0.28 * math.cos(angle),
            0.28 * math.sin(angle),
            0.057,
            (0, 0, i * 360 / 14),
        )
    place(
        mesh(ellipsoid(0.07, 0.07, 0.03), 'light', cells=30, material=materials.light('#ffffff', 1)), -0.1, 0.12, 0.13
    )


DISCS = {  # rim, face, emblem, ring; in the order of the shop's items
    'blue': (('#2a86ff', '#123f9e'), ('#1f6fe6', '#1f6fe6'), rosette('#ffffff', '#2a86ff'), '#ffffff'),
    'red': (('#ff4d55', '#97183f'), ('#e8313f', '#e8313f'), rosette('#ffffff', '#ff4d55'), '#ffffff'),
    'star-yellow': (('#7a52e0', '#40248c'), ('#8f5df2', '#8f5df2'), five_star('#ffc21f', '#fff0a8'), '#ffc21f'),
    'pixel-galaxy': (('#4b3bb5', '#1f1758'), ('#2d2474', '#2d2474'), pixel_galaxy, '#ff9df0'),
    'red-shadow-rook': (('#3a2c58', '#1d1534'), ('#f5485a', '#f5485a'), rook, '#ff7a80'),
    'blue-hexagon': (('#1c67cf', '#123b8c'), ('#155bb8', '#155bb8'), hexagons, '#7fd0ff'),
    'blue-capsule': (('#f2f6ff', '#a9b8e4'), ('#a8dcf8', '#a8dcf8'), capsule_emblem, '#3a9cf5'),
    'blue-star': (('#1a57c4', '#11317e'), ('#2478e4', '#2478e4'), five_star('#d7f1ff', '#58b8ff'), '#d7f1ff'),
    'blue-lines': (('#2b6be0', '#173c96'), ('#1c50ba', '#1c50ba'), lines, '#bfeaff'),
    'neon-kitten': (('#3d2a80', '#1c1242'), ('#251a55', '#251a55'), kitten, '#ff5fd2'),
    'brown-eye': (('#9a5c34', '#5c2f28'), ('#7a4630', '#7a4630'), eye, '#ffcf8a'),
}


def disc(kind):
    """Radius .92, border from z -.6 up to the face at z 0."""
    rim, face, emblem, ring = DISCS[kind]
    turned(
        [(0, -0.6), (0.86, -0.6), (0.92, -0.5), (0.92, -0.08), (0.85, 0), (0.78, 0), (0.75, -0.07), (0, -0.07)],
        [0, 0.05, 0.05, 0.06, 0.04, 0.02, 0.02, 0],
        segments=160,
        material=materials.toy(*rim, rough=0.28, coat=0.6),
    )
    for radius, high, material in ((0.765, -0.04, flat(ring)), (0.7, -0.02, flat(*face))):
        turned([(0, -0.1), (radius, -0.1), (radius, high), (0, high)], 0.015, segments=160, material=material)
    pose(group(emblem), scale=(1.04, 1.04, 1))


def sheared_disc(kind):
    """From straight above, the disc's side would be hidden; shearing shows it below while the face stays a circle."""
    shear = Matrix(((1, 0, 0, 0), (0, 1, 0.42, 0), (0, 0, 1, 0), (0, 0, 0, 1)))
    for part in group(disc, kind):
        part.data.transform(part.matrix_world)
        part.matrix_world = Matrix()
        part.data.transform(shear)


def light_from_above():
    """Even light from all sides, as the game rotates the face."""
    scene.lights(center=(0, 0, 0), radius=1, key=0.35, rim=0.1, fill=0.8, above=True)
    scene.disc_lamp('top', (0, 0, 4), (0, 0, 0), 3.2, 120, '#fff6ea')


def main(out, *kinds):
    """The middle of the face is in the middle of the upper 200 of 222 rows, and its diameter 184 of 200 columns."""
    for kind in kinds or DISCS:
        scene.begin(100)
        sheared_disc(kind)
        light_from_above()
        scene.camera(pitch=90, parallel=True, look=(0, -0.11, 0), scale=2.22)
        scene.shoot(f'{out}/disc-{kind}.png', (800, 888))
