"""Cover subjects of the remaining games: night table, masked guest, tools and the general cover."""

import numpy as np
from mathutils import Matrix
from studio import materials
from studio.meshes import mesh, plate, turned
from studio.objects import group, place, pose
from studio.outlines import rounded, star
from studio.shapes import (
    box,
    capsule,
    carve,
    common,
    cylinder,
    ellipsoid,
    lathe,
    melt,
    plane,
    prism,
    Shape,
    sphere,
    torus,
    tube,
)


def mafia():
    """A masked guest with hat and raised collar."""
    hat, band = (
        materials.toy('#3b3478', '#1c1745', rough=0.45, coat=0.2, glow=0.35),
        materials.toy('#ff5360', '#c2264e', rough=0.3),
    )
    skin, ink = materials.toy('#ffdcb4', '#ffb98c', rough=0.42, coat=0.2, glow=0.2), materials.ink('#1d1740')

    def build():
        mesh(
            melt(sphere(0.56).stretch(1.05, 0.95, 1), ellipsoid(0.42, 0.4, 0.3).at(0, -0.04, -0.28), 0.12),
            'head',
            cells=90,
            material=skin,
        )
        mesh(ellipsoid(0.11, 0.12, 0.1).at(0, -0.57, -0.1), 'nose', cells=40, material=skin)
        mask = Shape(lambda p: np.abs(np.linalg.norm(p / np.array([1.05, 0.95, 1], np.float32), axis=1) - 0.575) - 0.03)
        slot = melt(ellipsoid(0.30, 1, 0.2).at(0.23, -0.5, 0.03), ellipsoid(0.30, 1, 0.2).at(-0.23, -0.5, 0.03), 0.08)
        mask = common(mask, slot, 0.03)
        mesh(mask, 'mask', cells=130, material=ink)
        white = materials.toy('#ffffff', '#efe9ff', rough=0.2, emit=0.25)
        for side in (1, -1):
            lid = plane((side * -0.34, 0, 1), 0.035)
            place(
                mesh(common(ellipsoid(0.125, 0.05, 0.105), lid, 0.02), 'eye', cells=60, material=white),
                side * 0.215,
                -0.575,
                0.03,
                (0, 0, side * 20),
            )
            place(
                mesh(common(sphere(0.048), lid, 0.01), 'pupil', cells=40, material=ink),
                side * 0.2,
                -0.615,
                0.0,
                (0, 0, side * 20),
            )
        mesh(
            tube(
                [
                    (x, -0.555 + 0.5 * x * x, -0.33 + 0.5 * (x - 0.02) ** 2 + 0.16 * x)
                    for x in np.linspace(-0.13, 0.15, 9)
                ],
                0.022,
            ),
            'smile',
            cells=60,
            material=ink,
        )
        brim = turned([(0, 0), (0.92, 0.04), (0.92, 0.12), (0, 0.12)], 0.04, material=hat)
        crown = mesh(
            carve(
                lathe([(0, 0), (0.58, 0), (0.52, 0.5), (0, 0.56)], [0, 0.05, 0.16, 0.1]),
                ellipsoid(0.13, 0.6, 0.16).at(0, 0, 0.58),
                0.1,
            ),
            'crown',
            cells=100,
            material=hat,
        )
        ribbon = turned([(0, 0.1), (0.595, 0.1), (0.58, 0.26), (0, 0.26)], 0.02, material=band)
        pose({brim, crown, ribbon}, 0, 0.02, 0.27, (9, -7, 0))
        coat = materials.toy('#4a4296', '#231c55', rough=0.45, coat=0.2, glow=0.35)
        mesh(ellipsoid(0.86, 0.5, 0.62).at(0, 0.08, -1.0), 'coat', cells=90, material=coat)
        for side in (1, -1):
            lapel = plate(rounded([(0, 0), (0.55, 0.2), (0.62, 0.62), (0.3, 0.46)], 0.05), 0.1, 0.04, coat)
            lapel.matrix_world = Matrix.Diagonal((side, 1, 1, 1)) @ lapel.matrix_world
            pose([lapel], side * 0.05, -0.47, -0.92, (78, 0, 0))
        shirt = plate(
            rounded([(-0.2, 0.34), (0.2, 0.34), (0, -0.2)], 0.03), 0.06, 0.02, materials.toy('#ffffff', '#dcd6f5')
        )
        place(shirt, 0, -0.43, -0.83, (75, 0, 0))
        place(mesh(ellipsoid(0.06, 0.05, 0.16), 'tie', cells=40, material=band), 0, -0.49, -0.82)

    pose(group(build), z=1.06, turn=(0, 0, -10))
    return dict(pitch=4, low='#1d1350', high='#7d5be6', scale=2.75, look=(0, 0, 1.03))


def revolver():
    """A thick toy revolver: barrel towards -x, the grip at +x, facing the camera."""
    steel, dark = (
        materials.toy('#b9c6ea', '#5f6cae', rough=0.18, coat=0.8, glow=0.4),
        materials.toy('#5a639e', '#2d2f66', rough=0.2, coat=0.8),
    )
    wood, gold = materials.toy('#c8713c', '#7a3a30', rough=0.35, coat=0.5), materials.gold()
    barrel = capsule((-1.25, 0, 0.36), (0.1, 0, 0.36), 0.145)
    mesh(
        carve(melt(barrel, box(1.1, 0.16, 0.12, 0.05).at(-0.65, 0, 0.5), 0.05), sphere(0.1).at(-1.42, 0, 0.36), 0.03),
        'barrel',
        cells=130,
        material=steel,
    )
    mesh(torus(0.15, 0.05).turn(0, 90).at(-1.28, 0, 0.36), 'muzzle', cells=70, material=gold)
    place(mesh(capsule((0, 0, 0), (0, 0, 0.06), 0.05), 'sight', cells=30, material=gold), -1.15, 0, 0.56)
    frame = melt(
        box(1.0, 0.2, 0.16, 0.07).at(0.38, 0, 0.62),
        box(1.0, 0.2, 0.14, 0.06).at(0.38, 0, 0.02),
        box(0.2, 0.24, 0.72, 0.08).at(0.86, 0, 0.33),
        box(0.12, 0.22, 0.6, 0.05).at(-0.08, 0, 0.33),
        0.06,
    )
    mesh(frame, 'frame', cells=130, material=steel)
    drum = carve(
        lathe([(0, -0.34), (0.33, -0.34), (0.33, 0.34), (0, 0.34)], 0.07),
        capsule((0.35, 0, -0.1), (0.35, 0, 1), 0.085).ring(6),
        0.04,
    )
    place(mesh(drum, 'drum', cells=120, material=dark), 0.37, 0, 0.33, (0, -90, 0))
    place(
        mesh(
            melt(
                capsule((0.86, 0, 0.6), (1.08, 0, 0.82), 0.075, 0.06),
                capsule((1.08, 0, 0.82), (1.18, 0, 0.8), 0.06),
                0.03,
            ),
            'hammer',
            cells=60,
            material=gold,
        )
    )
    grip = tube(
        [(0.9, 0, 0.2), (1.02, 0, -0.08), (1.2, 0, -0.42), (1.3, 0, -0.62)], [0.17, 0.17, 0.2, 0.23], 0.05
    ).stretch(1, 0.8, 1)
    mesh(grip, 'grip', cells=100, material=wood)
    for side in (1, -1):
        place(
            mesh(prism(star(8, 0.09, 0.068), 0.05, 0.012), 'star', cells=50, material=gold),
            1.13,
            side * 0.165,
            -0.28,
            (90, 0, 0),
        )
    mesh(torus(0.21, 0.045).turn(90).at(0.46, 0, -0.16), 'guard', cells=90, material=steel)
    mesh(tube([(0.48, 0, 0), (0.5, 0, -0.12), (0.43, 0, -0.23)], 0.04, 0.02), 'trigger', cells=50, material=gold)


def table_arena():
    """A revolver floats over the round table."""
    mesh(
        cylinder(1.3, 0.28, 0.1), 'table', cells=170, material=materials.toy('#e08a4e', '#8a4038', rough=0.35, coat=0.5)
    )
    mesh(
        cylinder(1.06, 0.1, 0.03).at(0, 0, 0.21),
        'felt',
        cells=150,
        material=materials.toy('#1f9d74', '#1f9d74', rough=0.6, coat=0.1),
    )
    pose(group(revolver), -0.02, -0.1, 1.16, (0, 12, -12), 0.92)
    return dict(pitch=20, low='#3a1230', high='#e0553c', scale=3.15, look=(0, 0, 0.80))


def wrench(material):
    body = melt(capsule((0, 0, -0.9), (0, 0, 0.7), 0.15), sphere(0.36).stretch(1, 0.5, 1).at(0, 0, 0.88), 0.12)
    jaw = box(0.27, 1, 0.6, 0.08).at(0.0, 0, 1.2)
    return mesh(
        carve(carve(body, jaw, 0.04), capsule((0, -1, -0.88), (0, 1, -0.88), 0.06), 0.03),
        'wrench',
        cells=140,
        material=material,
    )


def brush():
    turned(
        [(0, -1.05), (0.1, -1.05), (0.17, -0.3), (0.12, 0.3), (0, 0.3)],
        [0, 0.08, 0.2, 0.05, 0],
        material=materials.toy('#ffe28a', '#ffb63a', rough=0.25, coat=0.7, glow=0.4),
    )
    turned(
        [(0, 0.26), (0.16, 0.26), (0.2, 0.62), (0, 0.62)],
        [0, 0.03, 0.03, 0],
        material=materials.toy('#ffffff', '#c9d5f7', rough=0.2, coat=0.7),
    )
    mesh(
        lathe([(0, 0.6), (0.2, 0.6), (0.25, 0.86), (0.14, 1.1), (0, 1.32)], [0, 0.02, 0.14, 0.12, 0.03]),
        'hair',
        cells=80,
        material=materials.toy('#ff8fb0', '#ff6d98', rough=0.4),
    )


def tools():
    """A spanner and a brush, crossed: light on dark, since games that are only announced show this picture darkened."""
    steel = materials.toy('#f2fbff', '#9fdcf5', rough=0.2, coat=0.8, glow=0.4)
    place(wrench(steel), 0, 0.1, 1.02, (0, -40, 0), 1.02)
    pose(group(brush), 0, -0.22, 1.0, (0, 40, 0), 1.06)
    return dict(pitch=8, low='#0a1435', high='#1e3a90', glow=0.04, scale=2.75, look=(0, 0, 0.96))


def gamepad():
    """For every game without its own cover."""
    shell, dark = (
        materials.toy('#fff7ea', '#d8b6f0', rough=0.3, coat=0.6, glow=0.2),
        materials.toy('#4b4a9c', '#2b2866', rough=0.3),
    )

    def build():
        lobes = melt(
            box(1.5, 0.42, 0.72, 0.2),
            capsule((-0.78, 0, 0.06), (-0.98, -0.02, -0.5), 0.36, 0.25),
            capsule((0.78, 0, 0.06), (0.98, -0.02, -0.5), 0.36, 0.25),
            0.22,
        )
        mesh(lobes, 'shell', cells=170, material=shell)
        cross = melt(box(0.46, 0.16, 0.16, 0.05), box(0.16, 0.16, 0.46, 0.05), 0.02)
        place(mesh(cross, 'cross', cells=80, material=dark), -0.72, -0.34, 0.1)
        for x, z, colour in ((0, 0.17, '#ffc61f'), (0.17, 0, '#ff4d5a'), (0, -0.17, '#3fcf6a'), (-0.17, 0, '#2fa8ff')):
            mesh(
                ellipsoid(0.092, 0.07, 0.092).at(0.72 + x, -0.36, 0.1 + z),
                'button',
                cells=40,
                material=materials.toy(colour, None, rough=0.18, coat=0.9),
            )
        for side in (1, -1):
            mesh(ellipsoid(0.17, 0.1, 0.17).at(side * 0.27, -0.24, -0.24), 'stick', cells=50, material=dark)
            mesh(
                torus(0.12, 0.035).turn(90).at(side * 0.27, -0.34, -0.24),
                'rim',
                cells=60,
                material=materials.toy('#7f7cd8', '#4b4a9c'),
            )
            mesh(
                capsule((side * 0.5, 0.02, 0.38), (side * 0.92, 0.02, 0.34), 0.11),
                'trigger',
                cells=60,
                material=materials.toy('#12b5c6', '#0d7fb5', rough=0.25),
            )
        place(
            mesh(prism(star(8, 0.15, 0.112), 0.08, 0.025), 'star', cells=70, material=materials.gold()),
            0,
            -0.23,
            0.13,
            (90, 0, 0),
        )

    pose(group(build), 0, 0, 0.84, (-14, -9, 14), 1.05)
    return dict(pitch=10, low='#14529c', high='#38c4e8', scale=3.0, look=(0, 0, 0.78))
