"""Background of the square boards: a forest clearing at dusk, with few details in the middle.
blender -b -P art/run.py -- games/forest_backdrop.py OUT
"""

import math
import random

import numpy as np
from studio import finishing, materials, scene
from studio.meshes import height_field, mesh, turned
from studio.objects import duplicate, group, pose
from studio.patterns import noise, smooth_step
from studio.shapes import common, ellipsoid, lathe, melt, plane, sphere

WIDTH, HEIGHT, PITCH = 10.8, 19.2, 48  # one unit is a hundred pixels
DEPTH = 1 / math.sin(math.radians(PITCH))  # ground units to one unit of picture height


def ground(x, y):
    """Light, worn grass in the clearing, deep moss under the trees."""
    rough = noise(x, y, 0.55, 3)
    away = np.maximum(np.abs(x) / 5.6, np.abs(y) / (6.2 * DEPTH)) + (rough - 0.5) * 0.22
    moss = smooth_step(0.78, 1.02, away)[:, None]
    colour = materials.linear('#4f9b5c') * (1 - moss) + materials.linear('#1d5c50') * moss
    colour = colour * (0.9 + 0.2 * noise(x, y, 1.6, 5))[:, None]
    return 0.25 * moss[:, 0] + 0.06 * rough, colour


def round_tree(leaf, trunk):
    crown = melt(
        sphere(0.95).at(0, 0, 1.9),
        sphere(0.7).at(0.62, -0.1, 1.45),
        sphere(0.66).at(-0.62, -0.15, 1.5),
        sphere(0.6).at(0.05, -0.5, 1.35),
        0.25,
    )
    mesh(crown, 'crown', cells=70, material=leaf)
    turned([(0, 0), (0.3, 0), (0.2, 0.5), (0.2, 1.2), (0, 1.2)], 0.08, material=trunk)


def cypress(leaf, trunk):
    mesh(
        lathe([(0, 0.4), (0.4, 0.4), (0.58, 1.1), (0.36, 2.4), (0, 3.3)], [0, 0.15, 0.3, 0.4, 0.1]),
        'cypress',
        cells=80,
        material=leaf,
    )
    turned([(0, 0), (0.2, 0), (0.15, 0.6), (0, 0.6)], 0.05, material=trunk)


def bush(leaf, _trunk):
    mesh(
        melt(sphere(0.42).at(0, 0, 0.3), sphere(0.34).at(0.38, 0, 0.22), sphere(0.32).at(-0.36, -0.05, 0.22), 0.12),
        'bush',
        cells=50,
        material=leaf,
    )


def mushroom():
    cap, stalk = materials.toy('#ff6a5a', '#c2304f', rough=0.3, coat=0.5), materials.toy('#fff0d8', '#d8b494')
    turned([(0, 0), (0.1, 0), (0.08, 0.28), (0, 0.28)], 0.04, material=stalk)
    mesh(
        common(ellipsoid(0.26, 0.26, 0.22).at(0, 0, 0.24), plane((0, 0, -1), -0.24), 0.04),
        'cap',
        cells=50,
        material=cap,
    )
    mesh(ellipsoid(0.045, 0.045, 0.03).at(0.13, 0, 0.41).ring(4, 0.5), 'dots', cells=60, material=stalk)


def lantern():
    """A small lamp for warm spots in the dusk."""
    post, glow = materials.toy('#7a5040', '#4a2c3c'), materials.toy('#ffc24a', '#ff9a3c', emit=0.9)
    turned([(0, 0), (0.09, 0), (0.07, 0.8), (0, 0.8)], 0.03, material=post)
    mesh(ellipsoid(0.17, 0.17, 0.21).at(0, 0, 0.95), 'flame', cells=40, material=glow)
    turned([(0, 1.08), (0.22, 1.08), (0.05, 1.3), (0, 1.3)], 0.04, material=post)


def forest():
    dice = random.Random(8)
    trunk = materials.toy('#8a5c45', '#4b3040', rough=0.6)
    greens = [('#4fae5a', '#17564f'), ('#3a9c6a', '#134a52'), ('#79bb4e', '#236a4a'), ('#2f9c86', '#15505a')]
    leaves = [materials.toy(*g, rough=0.55, coat=0.1, glow=0.3) for g in greens]
    kinds = [group(build, leaf, trunk) for leaf in leaves for build in (round_tree, round_tree, cypress)]
    bushes = [group(bush, leaf, trunk) for leaf in leaves]
    small = [group(mushroom), group(lantern)]

    def plant(originals, x, y, size):
        copies = [duplicate(part) for part in originals]
        for copy, part in zip(copies, originals):
            copy.matrix_world = part.matrix_world
        pose(copies, x, y, 0.1, (0, 0, dice.uniform(0, 360)), size)

    row = 0
    for height in np.arange(-11.5, 10.5, 0.62):  # rows of the picture, from the lower rim up
        row += 1
        for across in np.arange(-6.2, 6.3, 1.25):
            x = across + (row % 2) * 0.6 + dice.uniform(-0.25, 0.25)
            end = abs(height + 0.6) > 6.5 + 0.35 * math.cos(x * 1.3)
            if end or abs(x) > 5.7:
                plant(dice.choice(kinds), x, height * DEPTH, dice.uniform(0.78, 1.12))
    for _ in range(54):
        x, height = dice.uniform(-5.2, 5.2), dice.choice((-1, 1)) * dice.uniform(5.7, 6.5) - 0.3
        plant(dice.choice(bushes), x, height * DEPTH, dice.uniform(0.7, 1.1))
    for x, height, kind in (
        (-4.2, 5.35, 1),
        (4.1, 5.4, 1),
        (-4.5, -6.05, 1),
        (4.4, -6.0, 1),
        (-2.9, -6.0, 0),
        (-2.5, -6.15, 0),
        (3.0, 5.35, 0),
        (1.7, -6.1, 0),
    ):
        plant(small[kind], x, height * DEPTH, 1)
    for part in set().union(*kinds, *bushes, *small):
        part.hide_render = True


def dusk(a):
    """Darker and bluer towards the edges, so that the board and its controls stand out."""
    h, w = a.shape[:2]
    dice = random.Random(3)
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    far = np.clip(np.hypot((x / w - 0.5) * 1.1, (y / h - 0.5) * 1.25) / 0.72, 0, 1)[..., None]
    shade = np.array([0.80, 0.86, 0.94], np.float32) * (1 - far) + np.array([0.50, 0.58, 0.80], np.float32) * far
    lamps = np.clip((a[..., :1] - a[..., 2:3] - 0.3) / 0.2, 0, 1) * np.clip((a[..., 1:2] - 0.62) / 0.1, 0, 1)
    halo = finishing.blur(lamps, w / 110) * 1.6 + finishing.blur(lamps, w / 26) * 2.6
    for _ in range(26):  # fireflies
        px, py = dice.uniform(0.04, 0.96) * w, dice.choice((dice.uniform(0.08, 0.24), dice.uniform(0.74, 0.93))) * h
        away = ((x - px) ** 2 + (y - py) ** 2)[..., None]
        halo = halo + dice.uniform(0.5, 0.9) * (np.exp(-away / 9) + 0.28 * np.exp(-away / 220))
    warm = np.array([1, 0.80, 0.38], np.float32)
    lit = 1 - (1 - np.clip(a[..., :3] * (shade + lamps * 0.4), 0, 1)) * (1 - np.clip(halo, 0, 1) * warm)
    return np.concatenate([lit, np.ones_like(a[..., 3:])], 2)


def main(out, *_):
    scene.begin(60)
    forest()
    reach = 13 * DEPTH
    grass = materials.toy('#4f9b5c', paint=True, rough=0.8, coat=0, glow=0.05)
    height_field(ground, -7, 7, -reach, reach, 0.05, grass, 'ground')
    scene.lights(center=(0, 0, 0), radius=9, soft=0.4, rim=0.6)
    scene.camera(pitch=PITCH, parallel=True, look=(0, 0, 0), scale=HEIGHT)
    scene.shoot(f'{out}/forest-board.png', (1080, 1920), finish=dusk)
