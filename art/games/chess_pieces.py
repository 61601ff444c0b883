"""The six chess pieces as soft toys. Each takes the materials of its side: body, trim and ink."""

from studio import scene as st
from studio.shapes import *

CREAM = dict(body=('#fff3dd', '#dd9f6c'), trim=('#ffc02a', '#ef8a1a'), ink='#3a2547')


def mats(colours=CREAM):
    return dict(
        body=st.toy(*colours['body'], rough=0.33, glow=0.32),
        trim=st.toy(*colours['trim'], rough=0.25, coat=0.6),
        ink=st.ink(colours['ink']),
    )


def foot(m, r=0.5, w=0.28, top=0.44):
    """Shared foot: wide plinth and waisted stem up to z=top."""
    turn(
        [(0, 0), (r, 0), (r, 0.17), (r * 0.84, 0.27), (w, 0.32), (w * 0.95, top), (0, top)],
        [0, 0.07, 0.07, 0.06, 0.1, 0, 0],
        mat=m['body'],
    )


def ring(m, R, r, z):
    turn([(0, z - r), (R, z - r), (R + r, z), (R, z + r), (0, z + r)], r * 0.9, mat=m['trim'])


def pawn(m):
    foot(m, 0.7, 0.36, 0.5)
    ring(m, 0.4, 0.1, 0.54)
    mesh(sphere(0.5).at(0, 0, 0.99), n=60, mat=m['body'])


def rook(m):
    foot(m, 0.74, 0.48, 0.5)
    ring(m, 0.5, 0.1, 0.52)
    cup = lathe(
        [(0, 0.5), (0.48, 0.5), (0.52, 0.78), (0.72, 0.9), (0.72, 1.4), (0, 1.4)], [0, 0.03, 0.1, 0.06, 0.08, 0]
    )
    cup = carve(cup, lathe([(0, 1.14), (0.46, 1.14), (0.47, 1.7), (0, 1.7)], 0.04), 0.03)
    gap = box(0.7, 0.25, 0.56, 0.05).at(0.6, 0, 1.42).ring(6, math.radians(60))
    mesh(carve(cup, gap, 0.05), n=130, mat=m['body'])


def bishop(m):
    foot(m, 0.7, 0.34, 0.5)
    ring(m, 0.42, 0.1, 0.54)
    mitre = lathe(
        [(0, 0.54), (0.34, 0.54), (0.64, 0.86), (0.46, 1.32), (0.1, 1.7), (0, 1.7)],
        [0.02, 0.08, 0.34, 0.36, 0.08, 0.02],
    )
    cut = box(0.9, 1.6, 0.17, 0.02).at(0.45, 0, 0).rot(0, -52, 0).at(0.08, 0, 1.0)
    mesh(carve(mitre, cut, 0.03), n=120, mat=m['body'])
    mesh(common(mitre.grow(-0.09), cut.grow(0.02)), n=90, mat=m['trim'])
    mesh(sphere(0.16).at(0, 0, 1.74), n=36, mat=m['trim'])


def queen(m):
    """The points stand so that none hides another."""
    foot(m, 0.74, 0.38, 0.5)
    ring(m, 0.46, 0.1, 0.54)
    crown = lathe([(0, 0.54), (0.38, 0.54), (0.5, 0.8), (0.84, 1.48), (0, 1.48)], [0.02, 0.05, 0.25, 0.03, 0])
    hollow = lathe([(0, 1.05), (0.48, 1.05), (0.74, 1.6), (0, 1.6)], 0.05)
    notch = prism([(0, -0.5), (0.4, 0.2), (-0.4, 0.2)], 1.2, 0.04).rot(90, 0, 90).at(0.8, 0, 1.48)
    crown = carve(carve(crown, hollow, 0.03), notch.ring(5, math.radians(54)), 0.05)
    mesh(crown, n=150, mat=m['body'])
    mesh(sphere(0.44).at(0, 0, 1.1), n=50, mat=m['trim'])
    mesh(sphere(0.15).at(0.82, 0, 1.52).ring(5, math.radians(90)), n=120, mat=m['trim'])


def king(m):
    """A closed crown: arches over a soft cap."""
    foot(m, 0.92, 0.54, 0.5)
    turn([(0, 0.46), (0.68, 0.46), (0.76, 0.76), (0, 0.76)], [0, 0.08, 0.08, 0], mat=m['trim'])
    outline = [(0, 0.6), (0.62, 0.6), (1.03, 1.08), (0.94, 1.5), (0.3, 1.58), (0, 1.54)]
    cap = lathe(outline, [0, 0.05, 0.36, 0.34, 0.2, 0])
    mesh(cap, n=100, mat=m['body'])
    bars = box(1.3, 0.2, 3, 0.01).at(0.66, 0, 1).ring(6, math.radians(30))
    mesh(common(cap.grow(0.065), bars, 0.08), n=160, mat=m['trim'])
    mesh(prism(star(4, 0.48, 0.21), 0.36, 0.08).rot(80).at(0, 0, 1.96), n=90, mat=m['trim'])


def horse(m, detail=0):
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
    mesh(f, n=150, mat=m['body'])
    wide = 1 if detail else 1.3  # small pictures need a larger eye
    mesh(ellipsoid(0.058 * wide, 0.04, 0.072 * wide).at(-0.155, 0.196, 1.13).mirror(1), n=90, mat=m['ink'])
    if detail:
        mesh(sphere(0.019).at(-0.172, 0.235, 1.158).mirror(1), n=90, mat=m['shine'])
    lobes = [
        (-0.1, 1.385, 0.115),
        (0.1, 1.385, 0.125),
        (0.27, 1.26, 0.135),
        (0.375, 1.08, 0.14),
        (0.415, 0.88, 0.135),
        (0.39, 0.69, 0.12),
    ]
    mesh(melt(*[ellipsoid(r * 1.15, 0.125, r * 1.15).at(x, 0, z) for x, z, r in lobes], 0.045), n=110, mat=m['trim'])


def knight(m):
    foot(m, 0.54, 0.34, 0.46)
    ring(m, 0.37, 0.065, 0.45)
    horse(m)


PIECES = dict(king=king, queen=queen, rook=rook, bishop=bishop, knight=knight, pawn=pawn)
