"""The six chess pieces as soft toys. Each function takes the materials of its side: body, trim and ink."""

import math

from studio import materials
from studio.meshes import mesh, turned
from studio.outlines import star
from studio.shapes import box, capsule, carve, common, ellipsoid, lathe, melt, prism, sphere, tube

CREAM = dict(body=('#fff3dd', '#dd9f6c'), trim=('#ffc02a', '#ef8a1a'), ink='#3a2547')


def side_materials(colours=CREAM):
    return dict(
        body=materials.toy(*colours['body'], rough=0.33, glow=0.32),
        trim=materials.toy(*colours['trim'], rough=0.25, coat=0.6),
        ink=materials.ink(colours['ink']),
    )


def foot(side, radius=0.5, stem=0.28, top=0.44):
    """Shared foot: wide plinth and waisted stem up to z=top."""
    turned(
        [(0, 0), (radius, 0), (radius, 0.17), (radius * 0.84, 0.27), (stem, 0.32), (stem * 0.95, top), (0, top)],
        [0, 0.07, 0.07, 0.06, 0.1, 0, 0],
        material=side['body'],
    )


def ring(side, radius, thickness, z):
    turned(
        [
            (0, z - thickness),
            (radius, z - thickness),
            (radius + thickness, z),
            (radius, z + thickness),
            (0, z + thickness),
        ],
        thickness * 0.9,
        material=side['trim'],
    )


def pawn(side):
    foot(side, 0.7, 0.36, 0.5)
    ring(side, 0.4, 0.1, 0.54)
    mesh(sphere(0.5).at(0, 0, 0.99), cells=60, material=side['body'])


def rook(side):
    foot(side, 0.74, 0.48, 0.5)
    ring(side, 0.5, 0.1, 0.52)
    cup = lathe(
        [(0, 0.5), (0.48, 0.5), (0.52, 0.78), (0.72, 0.9), (0.72, 1.4), (0, 1.4)], [0, 0.03, 0.1, 0.06, 0.08, 0]
    )
    cup = carve(cup, lathe([(0, 1.14), (0.46, 1.14), (0.47, 1.7), (0, 1.7)], 0.04), 0.03)
    gap = box(0.7, 0.25, 0.56, 0.05).at(0.6, 0, 1.42).ring(6, math.radians(60))
    mesh(carve(cup, gap, 0.05), cells=130, material=side['body'])


def bishop(side):
    foot(side, 0.7, 0.34, 0.5)
    ring(side, 0.42, 0.1, 0.54)
    mitre = lathe(
        [(0, 0.54), (0.34, 0.54), (0.64, 0.86), (0.46, 1.32), (0.1, 1.7), (0, 1.7)],
        [0.02, 0.08, 0.34, 0.36, 0.08, 0.02],
    )
    cut = box(0.9, 1.6, 0.17, 0.02).at(0.45, 0, 0).turn(0, -52, 0).at(0.08, 0, 1.0)
    mesh(carve(mitre, cut, 0.03), cells=120, material=side['body'])
    mesh(common(mitre.grow(-0.09), cut.grow(0.02)), cells=90, material=side['trim'])
    mesh(sphere(0.16).at(0, 0, 1.74), cells=36, material=side['trim'])


def queen(side):
    """The points are arranged so that none hides another."""
    foot(side, 0.74, 0.38, 0.5)
    ring(side, 0.46, 0.1, 0.54)
    crown = lathe([(0, 0.54), (0.38, 0.54), (0.5, 0.8), (0.84, 1.48), (0, 1.48)], [0.02, 0.05, 0.25, 0.03, 0])
    hollow = lathe([(0, 1.05), (0.48, 1.05), (0.74, 1.6), (0, 1.6)], 0.05)
    notch = prism([(0, -0.5), (0.4, 0.2), (-0.4, 0.2)], 1.2, 0.04).turn(90, 0, 90).at(0.8, 0, 1.48)
    crown = carve(carve(crown, hollow, 0.03), notch.ring(5, math.radians(54)), 0.05)
    mesh(crown, cells=150, material=side['body'])
    mesh(sphere(0.44).at(0, 0, 1.1), cells=50, material=side['trim'])
    mesh(sphere(0.15).at(0.82, 0, 1.52).ring(5, math.radians(90)), cells=120, material=side['trim'])


def king(side):
    """A closed crown: arches over a soft cap."""
    foot(side, 0.92, 0.54, 0.5)
    turned([(0, 0.46), (0.68, 0.46), (0.76, 0.76), (0, 0.76)], [0, 0.08, 0.08, 0], material=side['trim'])
    outline = [(0, 0.6), (0.62, 0.6), (1.03, 1.08), (0.94, 1.5), (0.3, 1.58), (0, 1.54)]
    cap = lathe(outline, [0, 0.05, 0.36, 0.34, 0.2, 0])
    mesh(cap, cells=100, material=side['body'])
    bars = box(1.3, 0.2, 3, 0.01).at(0.66, 0, 1).ring(6, math.radians(30))
    mesh(common(cap.grow(0.065), bars, 0.08), cells=160, material=side['trim'])
    mesh(prism(star(4, 0.48, 0.21), 0.36, 0.08).turn(80).at(0, 0, 1.96), cells=90, material=side['trim'])


def horse(side, detail=0):
    """Head and neck, facing -x, standing at z=.45"""
    neck = melt(
        capsule((0.03, 0, 0.45), (0.13, 0, 0.75), 0.3, 0.255),
        capsule((0.13, 0, 0.75), (0.0, 0, 1.1), 0.255, 0.235),
        0.12,
    )
    head = melt(
        capsule((-0.02, 0, 1.12), (-0.33, 0, 0.9), 0.235, 0.17), ellipsoid(0.18, 0.18, 0.165).at(-0.39, 0, 0.86), 0.1
    )
    f = melt(neck, head, sphere(0.18).at(-0.04, 0, 0.98), 0.09)
    f = melt(f, capsule((0.03, 0.12, 1.26), (0.05, 0.155, 1.5), 0.1, 0.035).mirror(1), 0.04)
    f = carve(f, sphere(0.032).at(-0.53, 0.085, 0.91).mirror(1), 0.02)
    f = carve(
        f,
        tube([(-0.57, 0.0, 0.80), (-0.50, 0.135, 0.80), (-0.40, 0.19, 0.835), (-0.36, 0.2, 0.86)], 0.013).mirror(1),
        0.02,
    )
    mesh(f, cells=150, material=side['body'])
    wide = 1 if detail else 1.3  # small pictures need a larger eye
    mesh(ellipsoid(0.058 * wide, 0.04, 0.072 * wide).at(-0.155, 0.196, 1.13).mirror(1), cells=90, material=side['ink'])
    if detail:
        mesh(sphere(0.019).at(-0.172, 0.235, 1.158).mirror(1), cells=90, material=side['shine'])
    lobes = [
        (-0.1, 1.385, 0.115),
        (0.1, 1.385, 0.125),
        (0.27, 1.26, 0.135),
        (0.375, 1.08, 0.14),
        (0.415, 0.88, 0.135),
        (0.39, 0.69, 0.12),
    ]
    mesh(
        melt(*[ellipsoid(r * 1.15, 0.125, r * 1.15).at(x, 0, z) for x, z, r in lobes], 0.045),
        cells=110,
        material=side['trim'],
    )


def knight(side):
    foot(side, 0.54, 0.34, 0.46)
    ring(side, 0.37, 0.065, 0.45)
    horse(side)


PIECES = dict(king=king, queen=queen, rook=rook, bishop=bishop, knight=knight, pawn=pawn)
