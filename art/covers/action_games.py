"""Cover subjects of the ball and party games. Each function builds its object and returns the camera's frame."""

import math
import random

import bpy
import numpy as np
from covers.balls import colour_ball, football, volleyball_paint
from games import discs
from mathutils import Euler, Matrix
from studio import materials
from studio.meshes import mesh, plate, rounded_box, turned
from studio.outlines import star
from studio.objects import group, place, pose
from studio.shapes import capsule, common, ellipsoid, melt, plane, prism, sphere, torus, tube

INK = '#1a1538'


def on_ball(part, right, up, radius):
    """Places a part on a ball around the origin: degrees to the right and up, seen from the front."""
    turn = Euler((math.radians(-up), 0, math.radians(right))).to_matrix().to_4x4()
    part.matrix_world = turn @ Matrix.Translation((0, -radius, 0))
    return part


def bomb():
    body = materials.toy('#34367c', '#17143f', rough=0.2, coat=0.9, glow=0.28)
    gold, rope = materials.gold(), materials.toy('#f1cf9d', '#c98a58', rough=0.6)

    def flame(s):
        tongues = [
            capsule((0, 0, 0.04 * s), (-0.04 * s, 0, 0.34 * s), 0.11 * s, 0.015 * s),
            capsule((0.06 * s, 0, 0), (0.15 * s, 0, 0.2 * s), 0.07 * s, 0.012 * s),
            capsule((-0.06 * s, 0, 0), (-0.17 * s, 0, 0.17 * s), 0.07 * s, 0.012 * s),
        ]
        return melt(sphere(0.15 * s), *tongues, 0.06 * s)

    def build():
        mesh(sphere(0.7), 'body', cells=90, material=body)
        turned([(0, 0.6), (0.27, 0.6), (0.27, 0.82), (0, 0.82)], 0.05, material=gold)
        fuse = [(0.40 * k**1.5, 0, 0.78 + 0.27 * math.sin(k * 2.1)) for k in np.linspace(0, 1, 14)]
        mesh(tube(fuse, 0.062, 0.03), 'fuse', cells=90, material=rope)
        x, _, z = fuse[-1]
        mesh(
            flame(1.35).at(x + 0.02, 0.02, z + 0.1),
            'flame',
            cells=80,
            material=materials.toy('#ff8a10', '#f5301c', emit=0.12, rough=0.5),
        )
        mesh(
            flame(0.8).at(x + 0.02, -0.16, z + 0.05),
            'core',
            cells=70,
            material=materials.toy('#ffd92e', '#fff3a0', emit=0.35),
        )
        face(gold)

    def face(brow_mat):
        white, ink, shine = (
            materials.toy('#ffffff', '#e6e2ff', rough=0.2, coat=0.9),
            materials.ink(INK),
            materials.light('#ffffff', 1.3),
        )
        for side in (1, -1):
            on_ball(mesh(ellipsoid(0.155, 0.06, 0.185), 'eye', cells=50, material=white), 18 * side, 3, 0.675)
            on_ball(mesh(ellipsoid(0.082, 0.04, 0.1), 'pupil', cells=40, material=ink), 18 * side + 2.5, 8, 0.725)
            on_ball(mesh(sphere(0.026), 'shine', cells=20, material=shine), 18 * side, 11.5, 0.755)
            brow = mesh(
                tube([(x, 0, -2.6 * x * x) for x in np.linspace(-0.1, 0.1, 8)], 0.03),
                'brow',
                cells=40,
                material=brow_mat,
            )
            on_ball(brow, 19 * side, 26, 0.70).matrix_world @= Matrix.Rotation(math.radians(16 * side), 4, 'Y')
        on_ball(
            mesh(
                tube([(x, 0, 0.025 * math.sin(x * 42)) for x in np.linspace(-0.13, 0.13, 26)], 0.024),
                'mouth',
                cells=60,
                material=white,
            ),
            0,
            -21,
            0.692,
        )

    pose(group(build), z=0.7, turn=(0, -8, 6))
    return dict(pitch=8, low='#b3214a', high='#ff8a3c', scale=3.25, look=(0.06, 0, 1.0), bloom=0.22)


def football_cover():
    """A blue and a red disc touching the ball."""
    place(football(), 0, -0.35, 0.62, (18, 10, 24), 0.64)
    for kind, x, y, r in (('red', 0.80, 0.38, (66, 0, -20)), ('blue', -0.80, 0.34, (66, 0, 20))):
        pose(group(discs.disc, kind), x, y, 0.72, r, 0.78)
    return dict(pitch=12, low='#1b7a3e', high='#8be04e', scale=3.35, look=(0, 0, 0.72))


def billiards():
    """A small rack of balls with the cue behind it."""
    r = 0.42
    row = [(-r, 0, 0), (r, 0, 0), (0, -r * 1.732, 0)]
    spots = [(x, y + 0.5, r) for x, y, _ in row] + [(0, 0.5 - r * 0.577, r + r * 1.633)]
    looks = [('#ffc21f', False), ('#2a7df0', True), ('#f0414d', False), ('#2a2452', False)]
    for i, ((x, y, z), (colour, striped)) in enumerate(zip(spots, looks)):
        place(colour_ball(colour, striped), x, y, z, (i * 9 - 14, i * 17 - 20, i * 23 - 32), r)
    place(colour_ball('#fff6e6', False, spot=False), 1.06, -0.36, r * 0.96, scale=r * 0.96)
    shaft = turned(
        [(0, 0), (0.1, 0), (0.055, 3.6), (0, 3.6)],
        0.02,
        material=materials.toy('#ffd08a', '#e08f45', rough=0.3, coat=0.6),
    )
    grip = turned(
        [(0, -0.02), (0.112, -0.02), (0.1, 1.0), (0, 1.0)],
        0.03,
        material=materials.toy('#c73048', '#7d1c44', rough=0.3, coat=0.6),
    )
    tip = turned([(0, 3.5), (0.065, 3.5), (0.06, 3.66), (0, 3.66)], 0.02, material=materials.toy('#8af0ff', '#35b8e8'))
    pose({shaft, grip, tip}, 1.5, 1.1, 2.25, (0, -128, 0))
    return dict(pitch=14, low='#084f4a', high='#22b58e', scale=3.0, look=(0.10, 0, 0.74))


def disco_party():
    """A mirror ball with sunglasses."""
    dice = random.Random(2)
    lights = [
        materials.toy(c, c, rough=0.12, coat=1, glow=0.5, emit=e)
        for c, e in (
            ('#f3f1ff', 0.15),
            ('#c3c8f7', 0.05),
            ('#8fe9ff', 0.2),
            ('#ff9ee6', 0.2),
            ('#ffe48a', 0.2),
            ('#9c8ff0', 0.05),
        )
    ]

    def build():
        mesh(sphere(0.80), 'core', cells=60, material=materials.toy('#55489e', '#352a74'))
        rows = 13
        for row in range(1, rows):
            polar = math.pi * row / rows
            count = max(6, round(2 * math.pi * math.sin(polar) / (math.pi / rows)))
            wide = 2 * math.pi * math.sin(polar) / count * 0.82 * 0.86
            shared = {}
            for i in range(count):
                material = lights[dice.choice((0, 0, 0, 1, 1, 2, 3, 4, 5))]
                tile = shared.get(material) or rounded_box(
                    wide, 0.07, math.pi / rows * 0.82 * 0.86, 0.02, material=material
                )
                if material in shared:
                    tile = bpy.data.objects.new('tile', tile.data)
                    bpy.context.scene.collection.objects.link(tile)
                shared[material] = tile
                tile.matrix_world = Matrix()
                on_ball(tile, 360 * (i + 0.5 * (row % 2)) / count, 90 - math.degrees(polar), 0.82)
        turned([(0, 0.74), (0.2, 0.74), (0.2, 0.92), (0, 0.92)], 0.04, material=materials.gold())
        mesh(torus(0.09, 0.035).turn(90).at(0, 0, 0.98), 'loop', cells=50, material=materials.gold())
        glass, frame = (
            materials.toy('#2a1c5e', '#5b2fa8', rough=0.08, coat=1, glow=0.5),
            materials.toy('#ff4fae', '#e02a7a', rough=0.2, coat=0.8),
        )
        for side in (1, -1):
            outline = [(-0.3, 0.17), (0.3, 0.17), (0.25, -0.16), (0.06, -0.24), (-0.2, -0.2)]
            outline = [(x * -side, y) for x, y in outline][::side]
            for grow, material, lift in ((1, frame, 0.0), (0.76, glass, -0.055)):
                lens = mesh(
                    prism([(x * grow, y * grow) for x, y in outline], 0.10, 0.045).turn(90),
                    'lens',
                    cells=90,
                    material=material,
                )
                on_ball(lens, 22.5 * side, 6, 0.92 - lift * 0.9)
        on_ball(mesh(capsule((-0.1, 0, 0), (0.1, 0, 0), 0.045), 'bridge', cells=40, material=frame), 0, 9, 0.95)

    pose(group(build), z=0.86, turn=(0, -7, 8))
    return dict(pitch=5, low='#40157a', high='#f04bc0', scale=2.75, look=(0, 0, 0.92), bloom=0.15)


def runner(colour, foot):
    """A small round player with arms thrown up."""
    skin, white, ink = (
        materials.toy(colour, foot, rough=0.3, coat=0.5),
        materials.toy('#ffffff', '#e6e2ff', rough=0.2),
        materials.ink(INK),
    )
    body = melt(
        ellipsoid(0.3, 0.27, 0.34).at(0, 0, 0.52),
        capsule((-0.13, 0, 0.28), (-0.22, -0.06, 0.08), 0.1),
        capsule((0.13, 0, 0.28), (0.26, 0.04, 0.2), 0.1),
        capsule((-0.24, 0, 0.6), (-0.46, 0, 0.86), 0.08),
        capsule((0.24, 0, 0.6), (0.48, 0, 0.84), 0.08),
        0.08,
    )
    mesh(body, 'player', cells=110, material=skin)
    for side in (1, -1):
        mesh(ellipsoid(0.075, 0.03, 0.095).at(side * 0.1, -0.245, 0.62), 'eye', cells=40, material=white)
        mesh(ellipsoid(0.04, 0.025, 0.055).at(side * 0.1 + 0.01, -0.27, 0.625), 'pupil', cells=30, material=ink)
    smile = common(ellipsoid(0.085, 0.04, 0.10).at(0, -0.262, 0.505), plane((0, 0, 1), 0.505), 0.015)
    mesh(smile, 'mouth', cells=50, material=materials.toy('#e8395a', '#a81f4a'))


def color_floor():
    """Nine coloured tiles; one has dropped away under the jumping player."""
    colours = [('#ff5a5f', '#b72850'), ('#ffc830', '#e08018'), ('#2fa8ff', '#1c58c8'), ('#58cf5a', '#1e9160')]
    pattern = [2, 1, 0, 1, 3, 2, 0, 2, 1]

    def build():
        for i, c in enumerate(pattern):
            x, y = i % 3 - 1, i // 3 - 1
            gone = (x, y) == (0, -1)
            place(
                rounded_box(0.74, 0.74, 0.36, 0.08, material=materials.toy(*colours[c], rough=0.28, coat=0.6)),
                x * 0.8,
                y * 0.8,
                -0.55 if gone else -0.18,
                (16, -12, 8) if gone else (0, 0, 0),
            )

    pose(group(build), z=0.62, turn=(0, 0, 45))
    pose(group(runner, '#f7f2ff', '#b9a8ee'), 0, -0.12, 0.92, (0, 8, 0), 1.02)
    return dict(pitch=32, low='#24307f', high='#6f8cf5', scale=3.45, look=(0, 0, 0.66))


def arena_3d():
    """A player on a floating garden with a star in its floor."""
    cream, gold, leaf = materials.toy('#fff3dc', '#eec49a'), materials.gold(), materials.toy('#35b56f', '#12715a')

    def build():
        turned([(0, 0), (1.2, 0), (1.2, 0.22), (0, 0.22)], 0.08, material=cream)
        turned([(0, -0.02), (1.24, -0.02), (1.24, 0.08), (0, 0.08)], 0.04, material=gold)
        under = melt(
            ellipsoid(1.08, 1.08, 0.5), ellipsoid(0.6, 0.6, 0.95).at(0.08, 0, -0.05), 0.2
        ) & plane((0, 0, 1), 0.02)
        mesh(under, 'rock', cells=110, material=materials.toy('#e58e62', '#8a3f6e', rough=0.5))
        place(plate(star(8, 0.92, 0.70), 0.05, 0.02, material=materials.toy('#1fb9c6', '#1581b0')), 0, 0, 0.235)
        place(plate(star(8, 0.56, 0.43), 0.05, 0.02, material=gold), 0, 0, 0.265)
        for x, y, high in ((-0.92, 0.42, 0.95), (-0.66, 0.76, 0.66), (0.95, 0.38, 0.72)):
            crown = [(0, 0), (0.11 * high + 0.04, 0.02), (0.15 * high + 0.04, 0.3 * high), (0, high)]
            place(turned(crown, [0, 0.05, 0.12, 0.01], material=leaf), x, y, 0.2)

    pose(group(build), z=0.98, turn=(0, 5, 0))
    pose(group(runner, '#ffb52e', '#e2603a'), 0.02, -0.1, 1.32, (0, -6, 0), 0.98)
    return dict(pitch=14, low='#2a6fd0', high='#ffc9a0', scale=3.25, look=(0, 0, 1.12))


def laser_runner():
    """A player leaps over two beams of light between their posts."""
    post, gold = materials.toy('#6f5cf0', '#3a27a8', rough=0.25, coat=0.7), materials.gold()
    road, line = materials.toy('#3b2f9c', '#1d1560', rough=0.2, coat=0.9), materials.toy('#5ff0ff', '#2fc4ee', emit=0.3)
    beam, core = materials.light('#ff0a38', 0.8), materials.light('#ffb0c2', 1.0)

    def build():
        place(rounded_box(2.7, 1.5, 0.2, 0.09, material=road), 0, 0, -0.1)
        for x in (-0.42, 0.42):
            place(rounded_box(0.07, 1.3, 0.04, 0.015, material=line), x, 0, 0.005)
        for side in (1, -1):
            place(turned([(0, 0), (0.17, 0), (0.14, 0.92), (0, 0.92)], 0.05, material=post), side * 1.12, 0, 0)
            place(turned([(0, 0), (0.25, 0), (0.25, 0.12), (0, 0.12)], 0.04, material=gold), side * 1.12, 0, 0)
            place(mesh(sphere(0.17), 'knob', cells=40, material=gold), side * 1.12, 0, 1.0)
        for high in (0.36, 0.7):
            mesh(capsule((-1.0, 0, high), (1.0, 0, high), 0.07), 'beam', cells=90, material=beam)
            mesh(capsule((-1.0, -0.05, high), (1.0, -0.05, high), 0.028), 'core', cells=90, material=core)

    pose(group(build), z=0.28, turn=(0, 0, -16))
    pose(group(runner, '#2fd9ea', '#1a6fd0'), 0.04, -0.06, 1.12, (0, 12, 0), 1.05)
    return dict(pitch=16, low='#2a1466', high='#e0549e', scale=3.35, look=(0, 0, 0.92), bloom=0.2)


def volleyball():
    """The ball flies over the net on a beach."""
    place(volleyball_paint(), 0, -0.32, 1.18, (12, 22, 14), 0.60)
    rope, band = materials.toy('#f7f2ff', '#d3ccf0', rough=0.5), materials.toy('#ff5d57', '#d92d55', rough=0.35)
    for x in np.linspace(-1.12, 1.12, 9):
        place(rounded_box(0.045, 0.04, 0.62, 0.018, material=rope), x, 0.1, 0.40)
    for z in (0.17, 0.33, 0.49):
        place(rounded_box(2.4, 0.04, 0.045, 0.018, material=rope), 0, 0.1, z)
    place(rounded_box(2.5, 0.09, 0.17, 0.04, material=band), 0, 0.1, 0.70)
    for side in (1, -1):
        turned(
            [(0, 0), (0.09, 0), (0.09, 1.0), (0, 1.0)],
            0.05,
            material=materials.toy('#2f8df0', '#1746a8'),
            at=(side * 1.25, 0.1, 0),
        )
        mesh(sphere(0.12).at(side * 1.25, 0.1, 1.02), 'knob', cells=40, material=materials.gold())
    return dict(pitch=10, low='#ee8f3a', high='#ffe08a', scale=3.1, look=(0, 0, 0.86))
