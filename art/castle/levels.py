"""The castle by level and its round stone platform, all with the same camera, so that the pictures can be layered.
blender -b -P art/run.py -- castle/levels.py [out folder] [base | 1 | 2 | 3 | 4 | 1+ ...]     '+' = with the platform
"""

import math
import random

import numpy as np
from castle.masonry import bush, dome, flag, MATERIALS, mix_materials, portal, tower, wall, window
from studio import finishing, materials, scene
from studio.meshes import mesh, rounded_box, turned
from studio.objects import place
from studio.outlines import star
from studio.shapes import box, prism

PITCH, WIDTH, LOOK = 35, 6.5, (0, 0, 1.06)  # camera: the home background uses the same pitch
BACK = 1.0  # the castle is behind the centre, which leaves space for the miners in front


# ---------------------------------------------------------------- platform
def platform(radius=3.0):
    """Round stone platform, top at z = 0: border of single blocks, paving, inlaid eight-pointed star."""
    foot = [(0, -0.55), (radius * 0.93, -0.55), (radius * 0.96, -0.2), (radius * 0.9, -0.02), (0, -0.02)]
    turned(foot, 0.06, segments=120, material=MATERIALS['rock'])
    rim(radius, 26)
    disc(radius * 0.83, 0.018, 0.008, 'pave', -0.02)
    disc(radius * 0.80, 0.012, 0.004, 'tile', -0.008)
    disc(radius * 0.775, 0.012, 0.004, 'pave', -0.005)
    for size, height, material in (
        (1.5, -0.006, 'tile'),
        (1.36, -0.002, 'pave'),
        (0.62, 0, 'blue'),
        (0.5, 0.004, 'gold'),
    ):
        inlay = mesh(prism(star(8, size, size * 0.765), 0.03, 0.01), 'inlay', cells=150, material=MATERIALS[material])
        place(inlay, 0, -0.55, height)


def disc(radius, thickness, edge, material, z):
    profile = [(0, 0), (radius, 0), (radius, thickness), (0, thickness)]
    turned(profile, edge, segments=120, material=MATERIALS[material], at=(0, 0, z))


def rim(radius, count):
    dice = random.Random(4)
    tints = [dice.uniform(0.86, 1.08) for _ in range(count)]
    lifts = [dice.uniform(-0.02, 0.025) for _ in range(count)]
    colour = materials.linear('#d6d0d6')
    shape = box(0.46, 2 * math.pi * radius / count * 0.955, 0.62, 0.085)
    for i, (tint, lift) in enumerate(zip(tints, lifts)):

        def paint(points):
            return np.tile(colour * tint, (len(points), 1)) * (0.72 + 0.28 * np.clip((points[:, 2:] + 0.3) / 0.5, 0, 1))

        block = mesh(shape, 'block', cells=26, material=MATERIALS['stone'], paint=paint)
        place(place(block, radius - 0.23, 0, -0.27 + lift), turn=360 * i / count)


# ---------------------------------------------------------------- levels
def level1():
    y = BACK
    wall(-1.25, 1.25, y + 0.1, 0.62)
    tower(-1.3, y, 0.42, 0.95, 'merlons', yaws=(8,))
    tower(1.3, y, 0.42, 0.95, 'merlons', yaws=(-8,))
    tower(0, y + 0.55, 0.62, 1.35, 'dome', yaws=())
    portal(0, y - 0.12, 1.0, 1.05, 0)
    flag(-1.3, y, 0.92, 0.62)
    steps(0, y - 0.42, 0.9, 2)
    bush(-0.78, y - 0.3, 0.2, seed=2)
    bush(0.8, y - 0.32, 0.24, seed=5)


def steps(x, y, width, count=3):
    """Stairs up to the gate, from the wall at y towards the camera."""
    for i in range(count):
        height = 0.2 * (count - i) / count
        stone = MATERIALS['wall' if i % 2 else 'wall2']
        step = rounded_box(width + 0.2 * i, 0.36, height + 0.1, 0.04, material=stone)
        place(step, x, y - 0.12 - 0.17 * i, height / 2 - 0.05)


def level2():
    y = BACK
    wall(-1.5, 1.5, y + 0.05, 0.74)
    for s in (-1, 1):
        tower(s * 1.5, y - 0.05, 0.43, 1.05, 'dome', 'blue', yaws=(-10 * s,))
    tower(0, y + 0.6, 0.78, 1.62, 'dome', yaws=(-38, 38))
    portal(0, y - 0.14, 1.12, 1.2, 1)
    steps(0, y - 0.44, 1.0, 3)
    flag(-0.5, y - 0.14, 1.2, 0.55)
    flag(0.5, y - 0.14, 1.2, 0.55)
    for s in (-1, 1):
        bush(s * 0.92, y - 0.34, 0.23, seed=3 + s)


def level3():
    y = BACK
    for s in (-1, 1):
        tower(s * 1.08, y + 0.8, 0.36, 1.72, 'cone', 'coral', yaws=(-8 * s,))
        tower(s * 1.72, y - 0.05, 0.46, 1.15, 'dome', 'blue', yaws=(-10 * s,))
    tower(0, y + 0.62, 0.92, 1.55, 'flat', yaws=())
    turned([(0, 0), (0.68, 0), (0.68, 0.3), (0, 0.3)], 0.04, material=MATERIALS['wall2'], at=(0, y + 0.62, 1.53))
    dome(0, y + 0.62, 1.8, 0.68, ribs=12)
    wall(-1.7, 1.7, y, 0.8)
    portal(0, y - 0.18, 1.26, 1.34, 2)
    steps(0, y - 0.48, 1.12, 3)
    for s in (-1, 1):
        flag(s * 1.08, y + 0.8, 2.5, 0.45)
        bush(s * 1.08, y - 0.4, 0.25, seed=7 + s)


def level4():
    y = BACK
    for s in (-1, 1):  # slim towers behind
        tower(s * 1.12, y + 0.95, 0.35, 2.25, 'cone', 'coral', yaws=(-8 * s,))
        flag(s * 1.12, y + 0.95, 3.02, 0.5)
    turned(
        [(0, 0), (1.0, 0), (0.95, 1.45), (1.06, 1.55), (1.06, 1.65), (0, 1.65)],
        [0, 0.05, 0.05, 0.04, 0.04, 0],
        material=MATERIALS['wall'],
        at=(0, y + 0.6, 0),
    )
    turned([(0, 0), (0.82, 0), (0.82, 0.36), (0, 0.36)], 0.04, material=MATERIALS['wall2'], at=(0, y + 0.6, 1.63))
    for a in (-56, -28, 0, 28, 56):
        t = math.radians(a)
        window(math.sin(t) * 0.80, y + 0.6 - math.cos(t) * 0.80, 1.69, 0.13, 0.2, a)
    dome(0, y + 0.6, 1.96, 0.80, ribs=14)  # the great dome
    wall(-1.85, 1.85, y - 0.02, 0.85)
    for s in (-1, 1):
        tower(s * 1.9, y - 0.1, 0.5, 1.3, 'dome', 'gold', yaws=(-10 * s,))
        tower(s * 0.82, y - 0.2, 0.17, 1.42, 'dome', 'tile', yaws=())
    portal(0, y - 0.2, 1.4, 1.5, 2)
    steps(0, y - 0.5, 1.25, 3)
    for s in (-1, 1):
        bush(s * 1.2, y - 0.42, 0.26, seed=4 + s)


LEVELS = {1: level1, 2: level2, 3: level3, 4: level4}


def picture(what, path):
    """what: 'base', '1' (castle alone with its shadow) or '1+' (castle on the platform)."""
    scene.begin(128)
    mix_materials()
    alone = what not in ('base',) and not what.endswith('+')
    if alone:
        scene.shadow_ground(3.0, segments=120)  # only the shadow of the castle, cut at the platform's edge
    else:
        platform()
    if what != 'base':
        LEVELS[int(what.strip('+'))]()
    scene.lights(center=(0, 0, 1), radius=3.4)
    scene.camera(pitch=PITCH, parallel=True, look=LOOK, scale=WIDTH)
    scene.shoot(path, 768, finish=finishing.trim_shadow(0.13, 0.8, border=0.001) if alone else None)


def main(out, *names):
    for name in names or ('base', *map(str, LEVELS)):
        picture(name, f'{out}/castle-{name.replace("+", "-on-base")}.webp')
