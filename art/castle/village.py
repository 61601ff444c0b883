"""Small mud-brick houses and the bridge of the home landscape."""

import bpy, math
from castle import levels as k
from castle.levels import M, put
from studio.shapes import *


def houses(done, H):
    """Small mud-brick houses with domes and a wind tower."""

    def house(x, y, w, h, top, rz=0):
        done.append((x, y, w * 0.75))
        z = H(x, y) - 0.05
        old = set(bpy.data.objects)
        put(rbox(w, w * 0.85, h, 0.07, mat=M['wall']), 0, 0, h / 2)
        put(mesh(prism(arch(w * 0.3, h * 0.6), 0.06, 0.015).rot(90), 'door', n=40, mat=M['blue']), 0, -w * 0.43, 0.02)
        if top == 'dome':
            k.dome(0, 0, h - 0.03, w * 0.36, 'tile', ribs=0, spike=0.8)
        if top == 'clay':
            put(mesh(ellipsoid(w * 0.38, w * 0.36, w * 0.3), 'roof', n=40, mat=M['wall2']), 0, 0, h)
        if top == 'wind':
            put(rbox(w * 0.42, w * 0.42, h * 1.1, 0.04, mat=M['wall']), w * 0.2, w * 0.1, h * 1.3)
            for i in (-1, 0, 1):
                put(rbox(w * 0.07, 0.04, h * 0.4, 0.012, mat=M['wood']), w * (0.2 + 0.11 * i), w * -0.11, h * 1.55)
        for o in set(bpy.data.objects) - old:
            o.matrix_world = (
                k.Matrix.Translation((x, y, z)) @ k.Matrix.Rotation(math.radians(rz), 4, 'Z') @ o.matrix_world
            )

    for a in (
        (-5.5, 1.9, 1.15, 0.85, 'dome', 12),
        (-7.0, 2.7, 1.05, 0.75, 'wind', 4),
        (-6.6, -0.5, 0.95, 0.65, 'clay', 20),
        (7.3, 1.1, 1.15, 0.85, 'dome', -14),
        (8.6, 2.9, 1.05, 0.75, 'wind', -6),
        (7.4, -1.9, 0.9, 0.6, 'clay', -18),
    ):
        house(*a)


def bridge(x, y, z):
    a = prism(
        [(-1.15, -0.2), (1.15, -0.2), (1.15, 0.02), (0.5, 0.26), (0, 0.32), (-0.5, 0.26), (-1.15, 0.02)], 0.9, 0.05
    ).rot(90)
    a = carve(a, cyl(0.42, 3, 0).at(0, 0, -1.5).rot(90).at(0, 0, -0.28), 0.04)
    put(mesh(a, 'bridge', n=110, mat=M['wall2']), x, y, z)
    for s in (-1, 1):
        put(
            mesh(
                tube(
                    [
                        (-1.1, s * 0.42, 0.12),
                        (-0.5, s * 0.42, 0.36),
                        (0, s * 0.42, 0.42),
                        (0.5, s * 0.42, 0.36),
                        (1.1, s * 0.42, 0.12),
                    ],
                    0.07,
                    0.05,
                ),
                'rail',
                n=90,
                mat=M['wall'],
            ),
            x,
            y,
            z,
        )
