"""Home background: a clay landscape from the castle's camera angle, with the stone platform in the middle.
blender -b -P art/run.py -- castle/landscape.py [out folder]
"""

import math
import random

import numpy as np
from castle import levels, plants
from castle.masonry import MATERIALS, mix_materials
from castle.village import bridge, houses
from studio import materials, scene
from studio.materials import linear
from studio.meshes import height_field, mesh, rounded_box
from studio.objects import duplicate, place
from studio.patterns import blend, noise, smooth_step
from studio.shapes import cylinder

SIZE, SHARE = 1600, 0.36  # the castle frame covers this share of the picture's width
SCALE = levels.WIDTH / SHARE
RIVER = [
    (-13, 10.5),
    (-7, 9.2),
    (-2, 8.0),
    (2.5, 7.4),
    (5.2, 5.0),
    (5.4, 1.5),
    (4.9, -2.5),
    (6.1, -6.5),
    (6.0, -10.5),
    (8.5, -15),
    (9, -22),
]
PATHS = [
    [(0, -2.8), (-0.3, -4.8), (-1.6, -7.2), (-1.9, -10), (-0.6, -13.5), (-0.4, -22)],
    [(2.8, -0.4), (4.2, -0.5), (6.6, -0.4), (9.5, 1.2), (13, 1.5)],
    [(-2.8, 0.4), (-4.4, 0.2), (-6.4, 1.2), (-9.5, 0.8), (-13, 2)],
]


LOW = -0.46  # ground level: the platform's top is 0
# plateaus: x, y, radius x, radius y, height
MESAS = [
    (-8.6, 6.6, 2.9, 2.7, 0.75),
    (-9.6, 7.6, 1.7, 1.5, 1.35),
    (9.2, 6.6, 2.6, 3.4, 0.7),
    (10.2, 8, 1.6, 1.9, 1.3),
    (-10.4, -5.4, 2.6, 3.4, 0.6),
    (10.8, -6.6, 2.2, 4, 0.6),
    (-4.6, 15.5, 5, 2.6, 0.7),
    (6.2, 16.5, 5, 2.8, 0.8),
    (-9.8, -14.5, 4, 3, 0.6),
]


def curve(places, count=14):
    """A smooth curve through all places."""
    p = np.array([places[0], *places, places[-1]], float)
    line = []
    for i in range(1, len(p) - 2):
        for t in np.arange(count) / count:
            straight = (p[i + 1] - p[i - 1]) * t
            bent = (2 * p[i - 1] - 5 * p[i] + 4 * p[i + 1] - p[i + 2]) * t * t
            line.append(0.5 * (2 * p[i] + straight + bent + (3 * p[i] - p[i - 1] - 3 * p[i + 1] + p[i + 2]) * t**3))
    return np.array([*line, p[-1]])


def line_distance(x, y, line):
    nearest = np.full(x.shape, 1e9)
    for start, end in zip(line[:-1], line[1:]):
        along = end - start
        share = np.clip(((x - start[0]) * along[0] + (y - start[1]) * along[1]) / (along @ along), 0, 1)
        nearest = np.minimum(nearest, (x - start[0] - share * along[0]) ** 2 + (y - start[1] - share * along[1]) ** 2)
    return np.sqrt(nearest)


RIVER_LINE, PATH_LINES = curve(RIVER), [curve(path) for path in PATHS]


def path_distance(x, y):
    return np.min([line_distance(x, y, path) for path in PATH_LINES], 0)


def ground(x, y):
    river, path, middle = line_distance(x, y, RIVER_LINE), path_distance(x, y), np.hypot(x, y)
    uneven = (noise(x, y, 0.9, 3) - 0.5) * 0.35
    height = noise(x, y, 0.22, 1) * 0.45 * smooth_step(4, 7, middle)
    cliff, top = np.zeros_like(x), np.zeros_like(x)
    for mesa_x, mesa_y, wide, deep, high in MESAS:
        inside = (1 - np.hypot((x - mesa_x) / wide, (y - mesa_y) / deep)) * min(wide, deep)
        inside = inside + (noise(x, y, 0.55, 8) - 0.5) * 1.1
        flat = smooth_step(0, 0.2, inside)
        height = np.maximum(height, high * flat + height * (1 - flat))
        cliff = np.maximum(cliff, smooth_step(-0.03, 0.03, inside) * (1 - smooth_step(0.13, 0.19, inside)))
        top = np.maximum(top, flat)
    bank = smooth_step(0.62, 0.90, river + uneven * 0.5)
    height = height * smooth_step(0.8, 1.5, river) * bank - (1 - bank) * 0.5
    trodden = 1 - smooth_step(0.36, 0.44, path + uneven * 0.4)
    height = height - 0.06 * trodden * bank

    colour = blend(linear('#5fae55'), linear('#86c45c'), smooth_step(0.38, 0.72, noise(x, y, 0.42, 5)))
    colour = blend(colour, linear('#3f9a66'), 0.5 * smooth_step(0.55, 0.85, noise(x, y, 0.25, 6)))
    colour = blend(colour, linear('#a0cf66'), 0.55 * top)
    colour = blend(colour, linear('#d9a06c'), cliff)
    colour = blend(colour, linear('#f3d39c'), smooth_step(1.14, 1.04, river + uneven * 0.5))
    colour = blend(colour, linear('#efc88c'), trodden)
    colour = blend(colour, linear('#efc88c'), smooth_step(3.62, 3.52, middle + uneven * 0.4))
    return height + LOW, colour


def water(x, y):
    river = line_distance(x, y, RIVER_LINE) + (noise(x, y, 0.9, 3) - 0.5) * 0.175
    waves = 0.5 * smooth_step(0.022, 0.008, np.abs(noise(x, y * 1.6, 1.5, 11) - 0.5)) * (river < 0.5)
    colour = blend(linear('#1796cc'), linear('#22c3dc'), smooth_step(0.05, 0.5, river))
    colour = blend(colour, linear('#e9fffa'), np.maximum(smooth_step(0.60, 0.64, river), waves))
    return np.full(x.shape, LOW - 0.16), colour


def height_at(x, y):
    return float(ground(np.array([x]), np.array([y]))[0][0])


class Garden:
    """Scatters copies of a few plants on free ground."""

    def __init__(self):
        self.dice = random.Random(7)
        self.taken = []  # x, y, radius
        self.kinds = dict(
            cypress=plants.cypress('#3fae5c', '#1c7358'),
            cypress2=plants.cypress('#58bf52', '#2a8a52'),
            tree=plants.crown('#8fdc4e', '#3aa352'),
            tree2=plants.crown('#ffb84a', '#e8703c'),
            tree3=plants.crown('#ff9fb4', '#e0567f'),
        )
        self.trunk = mesh(cylinder(0.075, 0.5, 0.02), 'trunk', cells=30, material=MATERIALS['wood'])
        self.rock = plants.rock(MATERIALS['rock'])
        petals = plants.petals(0.045, 0.055, 0.05)
        self.flowers = [plants.flower(petals, colour, 30) for colour in ('#ffffff', '#ff7d8c', '#ffd24a')]
        for original in (*self.kinds.values(), self.trunk, self.rock, *self.flowers):
            original.location = (0, 0, -50)

    def free(self, x, y, gap):
        at = np.array([x]), np.array([y])
        return (
            np.hypot(x, y) > 4.0
            and line_distance(*at, RIVER_LINE)[0] > 1.25
            and path_distance(*at)[0] > 0.75
            and all(math.hypot(x - other_x, y - other_y) > gap + radius for other_x, other_y, radius in self.taken)
        )

    def plant(self, kind, x, y, size):
        z = height_at(x, y)
        place(duplicate(self.kinds[kind]), x, y, z, math.degrees(self.dice.random() * 6.28), size)
        if kind.startswith('tree'):
            place(duplicate(self.trunk), x, y, z, scale=size)

    def grove(self, middle_x, middle_y, radius, count, kinds):
        for _ in range(count * 12):
            x, y = middle_x + self.dice.gauss(0, radius), middle_y + self.dice.gauss(0, radius * 1.3)
            if count and self.free(x, y, 0.33):
                self.taken.append((x, y, 0.33))
                self.plant(self.dice.choice(kinds), x, y, self.dice.uniform(0.8, 1.15))
                count -= 1

    def rocks(self, count):
        for _ in range(count):
            x, y = self.dice.uniform(-9, 9), self.dice.uniform(-14, 14)
            if self.free(x, y, 0.3):
                self.taken.append((x, y, 0.3))
                turn, size = math.degrees(self.dice.random() * 6), self.dice.uniform(0.5, 1)
                place(duplicate(self.rock), x, y, height_at(x, y) + 0.08, turn, size)

    def meadows(self, count):
        for _ in range(count):
            middle_x, middle_y = self.dice.uniform(-9, 9), self.dice.uniform(-12, 13)
            flower = self.dice.choice(self.flowers)
            for _ in range(5):
                x, y = middle_x + self.dice.gauss(0, 0.3), middle_y + self.dice.gauss(0, 0.35)
                if self.free(x, y, 0.05):
                    place(duplicate(flower), x, y, height_at(x, y), scale=self.dice.uniform(0.8, 1.3))


def stairs():
    """Where the paths meet the platform."""
    for angle in (0, 90, -90):
        for i in range(3):
            step = rounded_box(1.15 + 0.12 * i, 0.3, 0.5, 0.05, material=MATERIALS['wall' if i % 2 else 'wall2'])
            place(place(step, 0, -3.08 - 0.2 * i, -0.36 - 0.13 * i), turn=angle)


def countryside():
    mix_materials()
    levels.platform()
    grass = materials.toy('#90d858', paint=True, rough=0.6, coat=0.05, glow=0.12)
    height_field(ground, -9.4, 9.4, -18, 19, 0.03, grass)
    wet = materials.toy('#6fe0ea', paint=True, rough=0.12, coat=0.8, glow=0.12)
    height_field(water, -9.4, 9.4, -18, 19, 0.022, wet, 'water')
    stairs()
    garden = Garden()
    garden.taken += houses(height_at)
    garden.grove(-5.6, 4.6, 0.9, 9, ['cypress', 'cypress2', 'cypress'])
    garden.grove(-7.6, -3.6, 1.2, 11, ['tree', 'tree', 'tree2', 'tree3'])
    garden.grove(7.6, 5.4, 0.9, 8, ['cypress', 'tree'])
    garden.grove(-4.1, -4.6, 0.5, 4, ['tree', 'tree3'])
    garden.grove(3.9, -6.6, 0.45, 4, ['cypress', 'cypress2'])
    garden.grove(8.3, -4, 0.8, 7, ['tree', 'tree2', 'cypress'])
    garden.grove(-8, 12.5, 1.6, 8, ['cypress', 'cypress2'])
    garden.grove(7, 13, 1.8, 8, ['cypress', 'tree'])
    garden.grove(-7, -12, 1.6, 8, ['tree', 'cypress'])
    garden.grove(3, 10.4, 0.6, 4, ['cypress2', 'tree'])
    garden.rocks(24)
    garden.meadows(60)
    bridge(5.25, -0.45, LOW)


def main(out, *_):
    scene.begin(96)
    countryside()
    scene.lights(center=(0, 0, 0), radius=11, key=1.05, fill=0.85, rim=0.35, soft=0.35)
    scene.camera(pitch=levels.PITCH, parallel=True, look=(-0.0025 * SCALE, 0, levels.LOOK[2]), scale=SCALE)
    scene.shoot(f'{out}/home-background.webp', SIZE)
