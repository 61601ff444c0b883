"""Football pitches seen straight from above. One unit is a hundred pixels of the full picture (1080 x 2400).
blender -b -P art/run.py -- games/pitches.py OUT [default | urban-asphalt | frost-ice | glass-over-city |
sandy-beach]
"""

import random

import numpy as np
from mathutils import Matrix
from studio import materials, scene
from studio.materials import linear
from studio.meshes import height_field, mesh, rounded_box
from studio.objects import duplicate, place
from studio.outlines import star
from studio.patterns import blend, noise, smooth_step
from studio.shapes import box, common, ellipsoid, lathe, melt, prism, sphere

# Must match the dimensions of the game's physics (src/runtime/rules/football/pitch.ts).
RIGHT, TOP = 4.865, 7.15
GOAL, CORNER, WALL = 1.40, 0.60, 0.40


def mixed(a, b, share):
    return blend(linear(a), linear(b), share)


def lawn(x, y):
    stripes = smooth_step(0.47, 0.53, np.abs(((y + TOP) / (2 * TOP) * 12) % 2 - 1))
    rough = noise(x, y * 0.6, 9, 3) * 0.5 + noise(x, y, 2.2, 4) * 0.5
    return mixed('#459c55', '#5cb45a', stripes) * (0.93 + 0.14 * rough)[:, None]


def asphalt(x, y):
    """Painted street court: a coral ring on grey-blue ground."""
    rough = noise(x, y, 14, 2) * 0.6 + noise(x, y, 1.2, 5) * 0.4
    colour = mixed('#5c6a9a', '#6d7cae', rough)
    ring = 1 - smooth_step(1.45, 1.49, np.hypot(x, y))
    ends = smooth_step(TOP - 1.79, TOP - 1.75, np.abs(y)) * (np.abs(x) < 2.45)
    paint = np.maximum(ring, ends) * 0.85
    return blend(colour, linear('#f0685a'), paint)


def ice(x, y):
    cloud = noise(x, y, 0.9, 3) * 0.6 + noise(x, y, 3, 7) * 0.4
    scratch = np.abs(noise(x * 1.2 + y * 0.5, y * 0.35, 2.2, 9) - 0.5) < 0.012
    return mixed('#8ed4f5', '#d3f3ff', cloud) + scratch[:, None] * 0.16


def glass(x, y):
    """Lit streets far below a glass floor."""
    block_x, block_y = np.abs((x * 1.05 + 0.5) % 1 - 0.5), np.abs((y * 0.8 + 0.5) % 1 - 0.5)
    street = np.maximum(1 - smooth_step(0.05, 0.08, block_x), 1 - smooth_step(0.04, 0.07, block_y))
    windows = (
        (np.sin(x * 44) > 0.25) & (np.sin(y * 37) > 0.35) & (noise(np.floor(x * 7), np.floor(y * 5.9), 0.73, 8) > 0.50)
    )
    colour = mixed('#232a72', '#33429c', noise(np.floor(x * 1.05 + 0.5), np.floor(y * 0.8 + 0.5), 1.37, 4))
    colour = np.where((windows & (street < 0.1))[:, None], linear('#ffb85c') * 0.55, colour)
    colour = blend(colour, linear('#ff9a5c'), street * 0.30)
    pane = 1 - smooth_step(0.2, 0.9, np.abs((x + y + 50) % 3.4 - 1.7))
    return colour + pane[:, None] * linear('#7ac8ff') * 0.14


def sand(x, y):
    ripples = 0.5 + 0.5 * np.sin(y * 9 + 5 * noise(x, y, 0.8, 4) + noise(x, y, 3, 6) * 2)
    return mixed('#dba25a', '#efc27c', ripples * 0.5 + noise(x, y, 12, 2) * 0.5)


PITCHES = {  # surface, lines, wall, corner, ground outside (dark, light)
    'default': (lawn, '#f6fff0', ('#3d8fe0', '#1f4fa0'), ('#1fc4d8', '#0f7fb8'), ('#1d4480', '#24569a')),
    'urban-asphalt': (asphalt, '#ffffff', ('#ffb52e', '#d9661c'), ('#ff6a5f', '#c2304f'), ('#39406e', '#454e84')),
    'frost-ice': (ice, '#2f7fe0', ('#f2faff', '#8db8e8'), ('#3aa2fa', '#1f5fc0'), ('#2f6fb0', '#4a90cc')),
    'glass-over-city': (glass, '#7ff4ff', ('#7a52e0', '#3a2390'), ('#ff5fb8', '#a82a8a'), ('#15164a', '#20235e')),
    'sandy-beach': (sand, '#fffdf0', ('#ff8a5c', '#c9483f'), ('#19c0c4', '#0c86a0'), ('#1592b4', '#2ab4cc')),
}


def marking(x, y):
    """1 on a painted line: centre line, circle, two boxes in front of each goal, goal lines."""
    line = lambda distance: 1 - smooth_step(0.036, 0.054, np.abs(distance))
    area = lambda half, deep: np.maximum(np.abs(x) - half, (TOP - np.abs(y)) - deep)
    r = np.hypot(x, y)
    lines = [
        line(y),
        line(r - 1.45),
        1 - smooth_step(0.10, 0.12, r),
        line(area(2.45, 1.75)),
        line(area(1.62, 0.72)),
        line(np.abs(y) - TOP) * (np.abs(x) < GOAL + 0.1),
    ]
    return np.max(lines, 0) * (np.abs(y) < TOP + 0.06)


def outside(x, y, dark, light):
    """Tiles with a lattice of eight-pointed stars, with little contrast so that labels are readable."""
    u, v = (x + 0.6) % 1.2 - 0.6, (y + 0.6) % 1.2 - 0.6
    d = np.minimum(np.maximum(np.abs(u), np.abs(v)), (np.abs(u) + np.abs(v)) / 1.4142)
    shape = (1 - smooth_step(0.36, 0.38, d)) - (1 - smooth_step(0.27, 0.29, d)) * 0.8
    return mixed(dark, light, shape) * (1 - 0.45 * smooth_step(8.2, 11.5, np.abs(y)))[:, None]


def bar(x0, x1, y0, y1, high, material, edge=0.09):
    place(
        rounded_box(x1 - x0, y1 - y0, high + 0.3, edge, material=material),
        (x0 + x1) / 2,
        (y0 + y1) / 2,
        high / 2 - 0.15,
    )


def walls(wall, ridge):
    for s in (1, -1):
        side = sorted((s * RIGHT, s * (RIGHT + WALL)))
        bar(*side, -TOP - WALL, TOP + WALL, 0.42, wall)
        bar(
            *sorted((s * (RIGHT + 0.03), s * (RIGHT + 0.10))),
            -TOP + CORNER - 0.05,
            TOP - CORNER + 0.05,
            0.455,
            ridge,
            0.03,
        )
        for u in (1, -1):
            end = sorted((u * TOP, u * (TOP + WALL)))
            bar(*sorted((s * GOAL, s * (RIGHT + WALL))), *end, 0.42, wall)
            bar(
                *sorted((s * (GOAL + 0.05), s * (RIGHT - CORNER + 0.05))),
                *sorted((u * (TOP + 0.03), u * (TOP + 0.10))),
                0.455,
                ridge,
                0.03,
            )


def corners(colour, ridge, deep):
    """Solid quarter discs in the corners of the pitch."""
    for s in (1, -1):
        for u in (1, -1):
            for radius, high, material, edge in (
                (CORNER, 0.45, colour, 0.08),
                (CORNER * 0.82, 0.475, ridge, 0.03),
                (CORNER * 0.72, 0.495, deep, 0.03),
            ):
                over = WALL - (CORNER - radius) * 0.6
                size = radius + over
                drum = lathe([(0, -0.1), (radius, -0.1), (radius, high), (0, high)], [0, 0, edge, 0])
                quarter = common(
                    drum, box(size * 2, size * 2, 2, 0.14).at(s * (over - size), u * (over - size), 0), 0.05
                )
                place(mesh(quarter, 'corner', cells=100, material=material), s * RIGHT, u * TOP)
            place(
                mesh(prism(star(8, 0.2, 0.15), 0.1, 0.025), 'star', cells=60, material=materials.gold()),
                s * (RIGHT - 0.12),
                u * (TOP - 0.12),
                0.52,
            )


def spectators(deep):
    """Small pawns as spectators in two stands behind the goals."""
    dice = random.Random(3)
    colours = (
        ('#ff6a5f', '#c2304f'),
        ('#ffc93a', '#ee8a1e'),
        ('#35c9dc', '#1377b4'),
        ('#6ecb5a', '#2a9160'),
        ('#f4efff', '#b9b0de'),
        ('#5a86f0', '#2e48a8'),
    )
    figure = melt(ellipsoid(0.19, 0.13, 0.12), sphere(0.125).at(0, 0, 0.17), 0.02)
    fans = [mesh(figure, 'fan', cells=30, material=materials.toy(*c, rough=0.35, coat=0.4)) for c in colours]
    for fan in fans:
        fan.hide_render = True
    for u in (1, -1):
        for row in range(3):
            y, high = u * (TOP + 1.22 + row * 0.46), 0.06 + 0.07 * row
            bar(-4.75, 4.75, y - 0.17, y + 0.17, high, deep, 0.05)
            for i in range(21):
                if dice.random() < 0.86:
                    duplicate(dice.choice(fans)).matrix_world = Matrix.Translation(
                        (-4.5 + i * 0.45 + dice.uniform(-0.04, 0.04), y, high + 0.11)
                    )


def pitch(kind, fine=0.02):
    surface, lines, wall, corner, ground = PITCHES[kind]

    def field(x, y):
        colour = surface(x, y)
        colour = blend(colour, linear(lines), marking(x, y) * 0.92)
        return np.zeros(x.shape), np.where((np.abs(y) > TOP + 0.04)[:, None], colour * 0.72, colour)

    painted = dict(paint=True, rough=0.75, coat=0, glow=0.05)
    height_field(
        field, -RIGHT - 0.1, RIGHT + 0.1, -TOP - 0.8, TOP + 0.8, fine, materials.toy('#7fd06a', **painted), 'field'
    )
    height_field(
        lambda x, y: (np.full(x.shape, -0.08), outside(x, y, *ground)),
        -5.5,
        5.5,
        -12.1,
        12.1,
        0.03,
        materials.toy('#2b5fa8', **painted),
        'outside',
    )
    ridge, deep = materials.toy('#eaf6ff', '#b9d2f5', rough=0.3, coat=0.5), materials.toy(wall[1], None, rough=0.35)
    walls(materials.toy(*wall, rough=0.3, coat=0.5), ridge)
    corners(materials.toy(*corner, rough=0.25, coat=0.6), ridge, deep)
    spectators(deep)


def picture(kind, path):
    scene.begin(110)
    pitch(kind)
    scene.lights(center=(0, 0, 0), radius=7, soft=0.35, fill=0.95, rim=0.3, above=True)
    scene.camera(pitch=90, parallel=True, look=(0.005, 0.01, 0), scale=24)
    scene.shoot(path, (1080, 2400))


def main(out, *kinds):
    for kind in kinds or PITCHES:
        picture(kind, f'{out}/pitch-{kind}.png')
