"""The miners beside the castle: wells that fill with light, carts that fill with gems.
blender -b -P art/run.py -- castle/miners.py [out folder] [xp-miner-1-empty | gem-miner-2 ...]
"""

import math

import numpy as np
from studio import finishing, materials, scene
from studio.gems import brilliant, CYAN, VIOLET
from studio.meshes import mesh, rounded_box
from studio.objects import duplicate, group, place, pose
from studio.outlines import star
from studio.shapes import box, capsule, carve, cylinder, ellipsoid, lathe, melt, prism, Shape, sphere

STAGES = ('empty', 'half', 'full')


def star_coin(material, r=0.2):
    return mesh(prism(star(5, r, r * 0.56), r * 0.5, r * 0.16).turn(90), 'star', cells=60, material=material)


def well(level, stage):
    """A round well of blue glazed blocks; the second one has a ribbed dome on four posts."""
    wall, rim, gold = (
        materials.toy('#3f8fe0', '#1d4fa6', rough=0.26, coat=0.7, glow=0.3),
        materials.toy('#f3e3cd', '#c9a58e', rough=0.45, glow=0.2),
        materials.gold(),
    )
    radius, height = (0.86, 0.86) if level == 1 else (1.0, 0.92)
    n = 10
    for row, z in ((0, 0.0), (1, height * 0.46)):
        block = rounded_box(2 * math.pi * radius / n * 0.93, 0.3, height * 0.46, 0.07, material=wall)
        for i in range(n):
            a = 2 * math.pi * (i + row / 2) / n
            stone = duplicate(block) if i else block
            place(stone, math.sin(a) * radius, -math.cos(a) * radius, z + height * 0.23, math.degrees(a))
    mesh(
        Shape(
            lambda p: (
                np.hypot(
                    np.maximum(np.abs(np.hypot(p[:, 0], p[:, 1]) - radius) - 0.13, 0),
                    np.maximum(np.abs(p[:, 2]) - 0.035, 0),
                )
                - 0.07
            )
        ).at(0, 0, height + 0.03),
        'rim',
        cells=130,
        material=rim,
    )
    stud = mesh(prism(star(8, 0.1, 0.075), 0.05, 0.015), 'stud', cells=40, material=gold)
    for i in range(8):
        a = math.radians(45 * i + 22.5)
        place(duplicate(stud) if i else stud, math.sin(a) * radius, -math.cos(a) * radius, height + 0.14)
    mesh(
        cylinder(radius - 0.08, 0.05).at(0, 0, 0.02),
        'floor',
        cells=60,
        material=materials.toy('#173a78', '#122c60', rough=0.5),
    )
    mesh(
        Shape(lambda p: np.abs(np.hypot(p[:, 0], p[:, 1]) - (radius - 0.12)) - 0.02)
        & box(3, 3, height, 0.01).at(0, 0, height / 2),
        'inside',
        cells=90,
        material=materials.toy('#2a62b4', '#142f68', rough=0.5),
    )
    if stage != 'empty':
        z = height * 0.52 if stage == 'half' else height - 0.02
        swell = ellipsoid(radius - 0.1, radius - 0.1, 0.1 if stage == 'half' else 0.2).at(0, 0, z)
        mesh(swell, 'light', cells=110, material=materials.toy('#58f4ff', '#1fb4f4', rough=0.12, coat=1, emit=0.75))
        if stage == 'full':
            # under the roof only the front of the water is visible
            stars = (
                ((0, -0.06, 0.40, 0), (-0.46, 0.16, 0.22, 22), (0.46, 0.14, 0.24, -18))
                if level == 1
                else ((0, -0.52, 0.24, 0), (-0.42, -0.34, 0.17, 20), (0.42, -0.34, 0.17, -20))
            )
            for x, y, r, t in stars:
                place(
                    star_coin(materials.toy('#ffe98a', '#ffad1f', emit=0.3, rough=0.2), r), x, y, z + 0.16 + r * 0.82, t
                )
    if level == 2:
        post = mesh(capsule((0, 0, 0), (0, 0, 1.1), 0.085), 'post', cells=60, material=rim)
        for i, a in enumerate((45, 135, 225, 315)):
            x, y = radius * math.cos(math.radians(a)), radius * math.sin(math.radians(a))
            place(duplicate(post) if i else post, x, y, height)
        roof = lathe(
            [(0, 0), (radius * 1.12, 0), (radius * 1.04, 0.16), (radius * 0.62, 0.56), (0, 0.86)],
            [0, 0.05, 0.1, 0.25, 0.1],
        )
        place(
            mesh(
                roof.flute(12, 0.08),
                'roof',
                cells=130,
                material=materials.toy('#16bfc9', '#0a62a6', rough=0.24, coat=0.7, glow=0.30),
            ),
            0,
            0,
            height + 1.05,
        )
        place(
            mesh(
                melt(sphere(0.13), capsule((0, 0, 0), (0, 0, 0.34), 0.06, 0.02), 0.08), 'knob', cells=50, material=gold
            ),
            0,
            0,
            height + 1.98,
        )


def cart(level, stage):
    """A mine cart seen from its side and a little from above."""
    gold, dark = materials.gold(), materials.toy('#5a4a86', '#2f2a58', rough=0.35, coat=0.5)
    body = (
        materials.toy('#e8894a', '#a8483c', rough=0.42)
        if level == 1
        else materials.toy('#2f7fd0', '#1c4a9a', rough=0.26, coat=0.7, glow=0.3)
    )
    width, depth, height = (1.9, 1.25, 0.95) if level == 1 else (2.15, 1.4, 1.05)
    hull = carve(
        box(width, depth, height, 0.16), box(width * 0.84, depth * 0.78, height, 0.12).at(0, 0, 0.2), 0.05
    ).taper(-height / 2, height / 2, 0.74, 1.0)
    mesh(hull.at(0, 0, 0.42 + height / 2), 'hull', cells=140, material=body)
    top = 0.42 + height
    for y in (-1, 1):
        place(rounded_box(width * 1.05, 0.17, 0.17, 0.07, material=gold), 0, y * depth * 0.455, top - 0.02)
    for x in (-1, 1):
        place(rounded_box(0.17, depth * 1.02, 0.17, 0.07, material=gold), x * width * 0.465, 0, top - 0.008)
    place(rounded_box(width * 0.98, depth * 0.78, 0.16, 0.06, material=dark), 0, 0, 0.4)
    place(
        mesh(prism(star(8, 0.27, 0.205), 0.1, 0.03).turn(78), 'badge', cells=80, material=gold),
        0,
        -depth * 0.46,
        0.42 + height * 0.5,
    )
    for x in (-1, 1):
        for y in (-1, 1):
            place(
                mesh(cylinder(0.31, 0.17, 0.06).turn(90), 'wheel', cells=60, material=dark),
                x * width * 0.30,
                y * depth * 0.42 + 0.05,
                0.31,
            )
            place(
                mesh(cylinder(0.13, 0.12, 0.04).turn(90), 'hub', cells=40, material=gold),
                x * width * 0.30,
                y * depth * 0.42 - 0.1,
                0.31,
            )
    if stage == 'empty':
        return
    floor = top - 0.52 if stage == 'half' else top - 0.12
    heap = 0.10 if stage == 'half' else 0.34
    mesh(
        ellipsoid(width * 0.36, depth * 0.32, 0.1 + heap).at(0, 0, floor - 0.08),
        'heap',
        cells=60,
        material=materials.toy('#1c9fd8', '#1560ae', rough=0.2, coat=0.8),
    )
    stones = [brilliant(0.34, colours) for colours in (CYAN, CYAN, VIOLET)]
    for i, (x, y, size) in enumerate(
        (
            (-0.45, 0.22, 0.9),
            (0.05, 0.28, 1),
            (0.48, 0.2, 0.9),
            (-0.56, -0.14, 0.85),
            (-0.2, -0.1, 1.1),
            (0.26, -0.1, 1.1),
            (0.6, -0.16, 0.8),
            (0.02, -0.28, 0.85),
        )
    ):
        hill = max(0, 1 - (x / 0.75) ** 2 - (y / 0.6) ** 2)
        wide, deep, large = (0.92, 1, 1) if stage == 'half' else (1.04, 1.3, 1.22)
        place(
            duplicate(stones[(i * 2) % 3]),
            x * width / 1.9 * wide,
            y * depth / 1.25 * deep,
            floor + 0.10 + heap * hill,
            [math.degrees(angle) for angle in (0.5 * (y < 0) + 0.25, 0.9 * x, i * 1.1)],
            size * large,
        )
    for stone in stones:
        stone.hide_render = True


def picture(name, path):
    kind, _, level, *stage = name.split('-')
    stage = stage[0] if stage else 'full'
    level = int(level)
    scene.begin(128)
    if kind == 'xp':
        well(level, stage)
    else:
        pose(group(cart, level, stage), turn=-24)
    scene.shadow_ground(4)
    scene.lights(center=(0, 0, 0.8), radius=1.6)
    look, scale = {
        ('xp', 1): ((0, 0, 0.82), 2.55),
        ('xp', 2): ((0, 0, 1.26), 3.4),
        ('gem', 1): ((0, 0, 0.92), 2.75),
        ('gem', 2): ((0, 0, 1.0), 3.0),
    }[kind, level]
    scene.camera(pitch=35, parallel=True, look=look, scale=scale)
    scene.shoot(path, 256 if kind == 'xp' else 320, finish=finishing.trim_shadow(0.2, 0.7, border=0.06))


ALL = [f'xp-miner-{n}-{s}' for n in (1, 2) for s in STAGES] + [f'gem-miner-1-{s}' for s in STAGES] + ['gem-miner-2']


def main(out, *names):
    for name in names or ALL:
        picture(name, f'{out}/{name}.png')
