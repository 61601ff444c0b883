"""Parts of castles: towers, domes, walls, gates, bushes. Call mix_materials() first."""

import math
import random

import numpy as np
from studio import materials
from studio.meshes import mesh, rounded_box, turned
from studio.objects import duplicate, place, pose
from studio.outlines import arch, star
from studio.shapes import capsule, lathe, melt, prism, Shape, sphere

MATERIALS = {}


def mix_materials():
    MATERIALS.update(
        wall=materials.toy('#fbdcab', '#d9955f', glow=0.25, rough=0.48, coat=0.12),
        wall2=materials.toy('#f1bf86', '#c67f50', glow=0.25, rough=0.48, coat=0.12),
        tile=materials.toy('#16bfc9', '#0a62a6', rough=0.24, coat=0.7, glow=0.30),
        blue=materials.toy('#2f7fd0', '#1c4a9a', rough=0.26, coat=0.7, glow=0.3),
        gold=materials.gold(),
        coral=materials.toy('#ff6a5a', '#cf3350', rough=0.4),
        wood=materials.toy('#a8663f', '#6b3a38', rough=0.5),
        deep=materials.toy('#1f4c8f', '#16305f', rough=0.4),
        glow=materials.toy('#ffd66b', '#ff9a3c', emit=0.9),
        stone=materials.toy('#e9cda9', '#b98a70', paint=True, rough=0.55, coat=0.08, glow=0.18),
        leaf=materials.toy('#7ed04f', '#2f9a52', rough=0.5, coat=0.15, glow=0.35),
        pave=materials.toy('#f0cd9c', '#f0cd9c', rough=0.55, coat=0.08, glow=0.10),
        rock=materials.toy('#b9b4c8', '#837b9e', rough=0.5, coat=0.1),
    )


def panel(outline, depth, edge, material, x=0, y=0, z=0, cells=110):
    """A flat upright part; its outline is given in x and z."""
    return place(
        mesh(prism(outline, depth, edge).turn(90), 'panel', cells=cells, material=MATERIALS[material]), x, y, z
    )


def bricks(x, y, z, radius, spots):
    """A few raised stones on a round wall: (angle, height) each."""
    brick = rounded_box(0.17, 0.07, 0.085, 0.03, material=MATERIALS['wall2'])
    for i, (angle, height) in enumerate(spots):
        right, front = math.sin(math.radians(angle)) * radius, math.cos(math.radians(angle)) * radius
        place(duplicate(brick) if i else brick, x + right, y - front, z + height, angle)


# ---------------------------------------------------------------- parts
def dome(x, y, z, radius, material='tile', ribs=10, spike=1.0):
    """Bulbous ribbed dome with a gold finial, on a collar."""
    gold = MATERIALS['gold']
    collar = [(0, 0), (radius, 0), (radius, radius * 0.18), (0, radius * 0.18)]
    turned(collar, radius * 0.07, material=gold, at=(x, y, z))
    z += radius * 0.14
    profile = [(0, 0), (0.84, 0), (1.06, 0.45), (0.84, 0.98), (0.3, 1.36), (0, 1.6)]
    shell = lathe(
        [(radius * wide, radius * high) for wide, high in profile],
        [radius * edge for edge in (0, 0, 0.4, 0.4, 0.3, 0.04)],
    )
    shell = shell.flute(ribs, 0.10) if ribs else shell
    place(mesh(shell, 'dome', cells=110, material=MATERIALS[material]), x, y, z)
    z += radius * 1.5
    size = radius * 0.2 * spike
    needle = [(0, 0), (size * 0.32, 0), (size * 0.28, size * 2.6), (0, size * 3.3)]
    turned(needle, size * 0.2, material=gold, at=(x, y, z - size * 0.4))
    for ball, height in ((0.62, 0.35), (0.42, 1.25)):
        place(mesh(sphere(size * ball), 'ball', cells=24, material=gold), x, y, z + size * height)


def merlons(x, y, z, radius, count):
    tooth = prism(arch(0.25, 0.33, 1.1, 6), 0.15, 0.03).turn(90, 0, 90).at(radius, 0, 0)
    ring = tooth.ring(count, math.pi / 2 + math.pi / count)
    place(mesh(ring, 'merlons', cells=170, material=MATERIALS['wall']), x, y, z)


def window(x, y, z, width=0.2, height=0.36, yaw=0):
    """Niche in a round wall at its outer face: blue frame, lit pane. yaw 0 faces the camera."""
    frame = panel(arch(width * 1.5, height * 1.25), 0.1, 0.03, 'blue', cells=70)
    pane = prism(arch(width, height), 0.1, 0.02).turn(90).at(0, -0.035, 0.035)
    pose([frame, mesh(pane, 'pane', cells=60, material=MATERIALS['glow'])], x, y, z, yaw)


def tower(x, y, radius, height, top='dome', material='tile', yaws=(0,)):
    """Round tower: flared foot, tile band, then a dome, a cone or merlons; a window for each of the `yaws`."""
    profile = [
        (0, 0),
        (radius * 1.22, 0),
        (radius * 1.03, height * 0.22),
        (radius * 0.95, height - 0.28),
        (radius * 1.16, height - 0.1),
        (radius * 1.16, height),
        (0, height),
    ]
    turned(profile, [0, 0.06, 0.2, 0.1, 0.06, 0.05, 0], material=MATERIALS['wall'], at=(x, y, 0))
    band = [(0, 0), (radius * 1.01, 0), (radius * 1.01, 0.11), (0, 0.11)]
    turned(band, 0.03, material=MATERIALS['tile'], at=(x, y, height - 0.46))
    if top == 'dome':
        dome(x, y, height - 0.02, radius * 0.98, material)
    elif top == 'cone':
        roof = [(0, 0), (radius * 1.32, 0), (radius * 1.25, 0.12), (radius * 0.5, radius * 1.5), (0, radius * 2.3)]
        turned(roof, [0, 0.05, 0.08, 0.3, 0.05], material=MATERIALS[material], at=(x, y, height - 0.02))
        place(mesh(sphere(0.075), 'ball', cells=24, material=MATERIALS['gold']), x, y, height + radius * 2.3)
    elif top == 'merlons':
        merlons(x, y, height - 0.03, radius * 1.06, max(6, round(radius * 2 * math.pi / 0.36)))
    if radius > 0.3:
        spots = [
            (-42, height * 0.62),
            (-26, height * 0.62 - 0.13),
            (40, height * 0.30),
            (24, height * 0.30 + 0.13),
            (52, height * 0.66),
        ]
        bricks(x, y, 0, radius * 0.96, spots)
    for yaw in yaws:
        angle = math.radians(yaw)
        right, front = math.sin(angle) * radius * 0.93, math.cos(angle) * radius * 0.93
        window(x + right, y - front, height * 0.42, yaw=yaw)


def wall(left, right, y, height):
    """A straight wall with a tile band and merlons."""
    width = right - left
    place(rounded_box(width, 0.34, height, 0.06, material=MATERIALS['wall2']), (left + right) / 2, y, height / 2)
    place(rounded_box(width, 0.41, 0.1, 0.03, material=MATERIALS['tile']), (left + right) / 2, y, height - 0.14)
    count = max(2, round(width / 0.34))
    tooth = panel(arch(0.25, 0.33, 1.1, 6), 0.17, 0.03, 'wall', cells=34)
    for i in range(count):
        place(tooth if i == count - 1 else duplicate(tooth), left + (i + 0.5) * width / count, y - 0.06, height - 0.03)


def portal(x, y, width, height, rich=2):
    """Gate block with a pointed arch, the castle's front. rich 0..2 adds tiles and stars."""
    foot, front = 0.2, y - 0.31
    place(rounded_box(width, 0.62, height, 0.09, material=MATERIALS['wall']), x, y, height / 2)
    opening, high = width * 0.66, (height - foot) * 0.80
    if rich:
        half, top = width * 0.43, height * 0.93 - foot
        field = [(-half, 0), (half, 0), (half, top), (-half, top)]
        panel(field, 0.09, 0.035, 'blue' if rich > 1 else 'wall2', x, front - 0.01, foot)
    frame = arch(opening * 1.2, high * 1.09)
    panel(frame, 0.13, 0.045, 'gold' if rich > 1 else 'tile', x, front - 0.03, foot)
    panel(arch(opening, high), 0.15, 0.03, 'deep', x, front - 0.035, foot, cells=100)
    panel(arch(opening * 0.8, high * 0.80), 0.1, 0.03, 'wood', x, front - 0.085, foot, cells=90)
    gap = rounded_box(0.035, 0.06, high * 0.7, 0.012, material=MATERIALS['deep'])
    place(gap, x, front - 0.125, foot + high * 0.36)
    for side in (1, -1):
        knob = mesh(sphere(0.038), 'knob', cells=20, material=MATERIALS['gold'])
        place(knob, x + side * 0.075, front - 0.15, foot + high * 0.34)
        if rich > 1:
            ornament = star(8, width * 0.085, width * 0.062)
            panel(ornament, 0.06, 0.014, 'gold', x + side * width * 0.315, front - 0.065, height * 0.84, cells=50)
    place(rounded_box(width * 1.1, 0.72, 0.13, 0.05, material=MATERIALS['tile' if rich else 'wall2']), x, y, height)


def flag(x, y, z, height=0.55):
    pole = capsule((0, 0, 0), (0, 0, height), 0.022)
    place(mesh(pole, 'pole', cells=50, material=MATERIALS['gold']), x, y, z)
    cloth = prism([(0, -0.14), (0, 0.14), (0.42, 0.10), (0.33, 0), (0.42, -0.10)], 0.045, 0.018).turn(90)

    def waving(points):
        along = points[:, 0]
        shift = np.stack([0 * along, 0.045 * np.sin(along * 11), -0.05 * np.abs(along)], 1)
        return cloth(points - shift.astype(np.float32)) * 0.8

    place(mesh(Shape(waving), 'flag', cells=90, material=MATERIALS['coral']), x + 0.01, y, z + height - 0.15)


def bush(x, y, radius, z=0, seed=1):
    dice = random.Random(seed)
    balls = [
        sphere(radius * dice.uniform(0.5, 0.75)).at(
            dice.uniform(-0.6, 0.6) * radius, dice.uniform(-0.35, 0.35) * radius, radius * dice.uniform(0.3, 0.62)
        )
        for _ in range(9)
    ]
    place(mesh(melt(*balls, radius * 0.10), 'bush', cells=60, material=MATERIALS['leaf']), x, y, z)
