"""Cover subjects of the board and card games. Each function builds its object and returns the camera's frame."""

import numpy as np
from games import chess_pieces
from games.suits import card, suit_materials
from mathutils import Matrix
from studio import materials
from studio.meshes import mesh, rounded_box, turned
from studio.objects import group, place, pose
from studio.outlines import star
from studio.shapes import box, capsule, carve, ellipsoid, melt, prism, Shape, sphere, torus

PIPS = {1: [(0, 0)], 3: [(-1, -1), (0, 0), (1, 1)], 5: [(-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)]}
WHITE = ('#ffffff', '#dcd4f6')


def knight():
    m = chess_pieces.side_materials()
    m['shine'] = materials.light('#ffffff', 1.2)

    def build():
        chess_pieces.foot(m, 0.54, 0.34, 0.46)
        chess_pieces.ring(m, 0.37, 0.065, 0.45)
        chess_pieces.horse(m, 1)
        bridle = materials.toy('#18b9c8', '#0d7fb5', rough=0.25, coat=0.6)
        place(mesh(torus(0.2, 0.026), 'noseband', cells=80, material=bridle), -0.27, 0, 0.95, (0, 58, 0))
        for side in (1, -1):
            place(
                mesh(prism(star(8, 0.062, 0.046), 0.04, 0.01).turn(90), 'star', cells=40, material=m['trim']),
                -0.25,
                side * 0.205,
                0.99,
            )

    pose(group(build), turn=(0, 0, 30))
    return dict(pitch=9, low='#123f7c', high='#2fa6dd', scale=2.3, look=(0, 0, 0.76))


def die():
    """Cube with rounded edges and engraved pips on the three visible faces."""
    ink, red = materials.ink('#2a2660'), materials.toy('#ff4d57', '#d42a4d', rough=0.2, coat=0.8)
    pips = []
    for count, side in ((5, 'z'), (1, '-y'), (3, '-x')):
        for a, b in PIPS[count]:
            a, b = a * 0.26, b * 0.26
            pips.append((count, {'z': (a, b, 0.5), '-y': (a, -0.5, b), '-x': (-0.5, a, b)}[side]))
    radius = lambda count: 0.17 if count == 1 else 0.098
    holes = Shape(
        lambda p: np.min(
            [np.linalg.norm(p - np.array([c * 1.02 for c in at], np.float32), axis=1) - radius(n) for n, at in pips], 0
        )
    )
    mesh(
        carve(box(1, 1, 1, 0.17), holes, 0.03),
        'die',
        cells=150,
        material=materials.toy(*WHITE, rough=0.25, coat=0.7, glow=0.1),
    )
    for count, at in pips:
        at = np.array(at)
        facing = np.abs(at) > 0.49
        pip = mesh(
            ellipsoid(*np.where(facing, radius(count) * 0.55, radius(count) * 0.96)),
            'pip',
            cells=30,
            material=red if count == 1 else ink,
        )
        pip.matrix_world = Matrix.Translation(np.where(facing, np.sign(at) * (0.5 - radius(count) * 0.60), at).tolist())


def pawn(colour, foot):
    m = materials.toy(colour, foot, rough=0.25, coat=0.7, glow=0.35)
    turned(
        [(0, 0), (0.27, 0), (0.27, 0.09), (0.21, 0.17), (0.1, 0.42), (0, 0.42)],
        [0, 0.05, 0.05, 0.06, 0.1, 0],
        material=m,
    )
    turned([(0, 0.4), (0.16, 0.4), (0.16, 0.46), (0, 0.46)], 0.03, material=m)
    mesh(sphere(0.17).at(0, 0, 0.6), 'head', cells=40, material=m)


def ludo():
    pose(pose(group(die), turn=(0, 0, 40)), 0, 0.15, 0.86, (14, -6, 0), 1.16)
    for colour, foot, x, y, s in (
        ('#ff5a5f', '#c42850', -1.02, -0.12, 1.12),
        ('#2fa8ff', '#1c58c8', -0.62, -0.78, 1.18),
        ('#ffc830', '#f08a1a', 0.60, -0.82, 1.18),
        ('#58cf5a', '#1e9160', 1.04, -0.16, 1.12),
    ):
        pose(group(pawn, colour, foot), x, y, 0, scale=s)
    return dict(pitch=22, low='#4a2a9c', high='#a977f2', scale=2.85, look=(0, -0.1, 0.70))


def tic_tac_toe():
    """A board that leans back a little, with a winning row of crosses."""
    cross_mat = materials.toy('#ff5d57', '#d92d55', rough=0.25, coat=0.7)
    ring_mat = materials.toy('#2fd0ea', '#1683d6', rough=0.25, coat=0.7)
    cross = melt(
        capsule((-0.17, -0.17, 0), (0.17, 0.17, 0), 0.085), capsule((-0.17, 0.17, 0), (0.17, -0.17, 0), 0.085), 0.03
    )
    marks = {(0, 0): 'x', (1, 1): 'x', (2, 2): 'x', (0, 1): 'o', (2, 0): 'o', (1, 2): 'o'}

    def build():
        place(rounded_box(2.12, 2.12, 0.24, 0.11, material=materials.toy('#2d62bd', '#1c3f8a', rough=0.3)), z=-0.14)
        tile = materials.toy('#fff1d6', '#f3d6a8', rough=0.4, glow=0.2)
        for x in range(3):
            for y in range(3):
                place(rounded_box(0.60, 0.60, 0.16, 0.06, material=tile), (x - 1) * 0.65, (y - 1) * 0.65, 0.02)
                mark = marks.get((x, y))
                if mark:
                    shape = cross if mark == 'x' else torus(0.18, 0.08)
                    place(
                        mesh(shape, mark, cells=90, material=cross_mat if mark == 'x' else ring_mat),
                        (x - 1) * 0.65,
                        (y - 1) * 0.65,
                        0.15,
                    )

    pose(pose(group(build), turn=(0, 0, -12)), 0, 0, 0.92, (52, 0, 0))
    return dict(pitch=14, low='#0f7d78', high='#54d8b4', scale=2.95, look=(0, 0, 0.86))


def hokm():
    """A fan of four cards, the ace of spades in front."""
    white, m = materials.toy('#fffdf8', '#f2e6f2', rough=0.35, coat=0.4, glow=0.1), suit_materials()
    for i, (name, angle) in enumerate((('diamonds', 42), ('clubs', 20), ('hearts', -2), ('spades', -24))):
        cards = pose(group(card, name, m, white, name == 'spades'), 0, 0, 1.15)
        pose(cards, 0, -0.09 * i, 0.02, (-5, -angle, 0), 0.80)
    return dict(pitch=6, low='#7a1230', high='#f0624e', scale=3.0, look=(-0.06, 0, 0.92))


def quoridor():
    """The blue pawn between two walls, with the red one behind."""
    tile, base = (
        materials.toy('#ffe6bd', '#efc48a', rough=0.45, coat=0.15),
        materials.toy('#b8713f', '#7c4434', rough=0.5),
    )
    wood, cap = (
        materials.toy('#f59a3c', '#c25a2c', rough=0.4, coat=0.3),
        materials.toy('#ffd27a', '#f5a03c', rough=0.35),
    )

    def build():
        place(rounded_box(2.5, 2.5, 0.2, 0.08, material=base), z=-0.18)
        for x in range(3):
            for y in range(3):
                place(rounded_box(0.68, 0.68, 0.12, 0.05, material=tile), (x - 1) * 0.8, (y - 1) * 0.8, -0.05)

        def wall():
            place(rounded_box(1.56, 0.17, 0.52, 0.06, material=wood), z=0.22)
            place(rounded_box(1.62, 0.23, 0.12, 0.05, material=cap), z=0.48)

        pose(group(wall), -0.4, 0.4, 0)
        pose(group(wall), 0.4, -0.4, 0, (0, 0, 90))
        pose(group(pawn, '#2fa8ff', '#1c58c8'), 0, -0.12, 0, scale=1.55)
        pose(group(pawn, '#ff5a5f', '#c42850'), 0.82, 0.82, 0, scale=1.25)

    pose(group(build), z=0.28, turn=(0, 0, -24))
    return dict(pitch=30, low='#1c6b3c', high='#9ad84e', scale=3.5, look=(0, 0, 0.50))
