"""What lies around the football pitches: spectators, trees, cars, parasols, roofs. Seen from above, +y is up."""

import math
import random

import bpy
from castle.plants import leaves
from mathutils import Matrix
from studio import materials
from studio.meshes import mesh, plate, rounded_box
from studio.objects import duplicate, group, place
from studio.outlines import rectangle, rounded, star
from studio.shapes import capsule, ellipsoid, lathe, melt, sphere, torus

EDGE = 8.2  # Behind the goals and their nets.


class Stamp:
    """Things built once, of which any number of copies are placed."""

    def __init__(self, build, *args):
        self.parts = group(build, *args)
        bpy.context.view_layer.update()
        for part in self.parts:
            part.hide_render = True

    def at(self, x, y, z=0, turn=0, scale=1):
        move = Matrix.Translation((x, y, z)) @ Matrix.Rotation(math.radians(turn), 4, 'Z') @ Matrix.Scale(scale, 4)
        for part in self.parts:
            duplicate(part).matrix_world = move @ part.matrix_world


def plastic(colour, foot=None):
    return materials.toy(colour, foot, rough=0.4, coat=0.3)


def paved(width, depth, colour, x, y, high=0.06):
    place(rounded_box(width, depth, 0.3 + high, 0.05, material=colour), x, y, (high - 0.3) / 2)


# ---------------------------------------------------------------- spectators
SKINS = ('#ffd2a8', '#f0b182', '#c98556')
HAIRS = ('#4a2c4c', '#8a4f34', '#2b2350')
OWN, OTHER = ('#2f95ff', '#55b4ff', '#f4f8ff'), ('#ff4f57', '#ff7a6e', '#fff4ee')


def fan(shirt, skin, hair, cheering):
    """Faces +y."""
    mesh(ellipsoid(0.2, 0.14, 0.12), 'shirt', cells=30, material=plastic(shirt, shirt))
    mesh(sphere(0.085).at(0, 0.02, 0.15), 'head', cells=24, material=plastic(skin))
    mesh(ellipsoid(0.092, 0.085, 0.08).at(0, -0.01, 0.18), 'hair', cells=24, material=plastic(hair))
    sleeve = capsule((0.15, 0.02, 0.05), (0.19, 0.11, 0.12), 0.05) if cheering else sphere(0.05).at(0.15, 0.05, 0.04)
    mesh(sleeve.mirror(0), 'sleeves', cells=40, material=plastic(shirt, shirt))
    hands = sphere(0.045).at(0.2, 0.16, 0.17) if cheering else sphere(0.042).at(0.12, 0.13, 0.06)
    mesh(hands.mirror(0), 'hands', cells=40, material=plastic(skin))


def penguin(scarf):
    mesh(
        melt(ellipsoid(0.17, 0.15, 0.16), capsule((0.15, -0.01, 0.04), (0.23, -0.05, -0.02), 0.05).mirror(0), 0.03),
        'body',
        cells=40,
        material=plastic('#36408a', '#20265c'),
    )
    mesh(torus(0.115, 0.05).at(0, 0, 0.14), 'scarf', cells=36, material=plastic(scarf))
    mesh(sphere(0.105).at(0, 0.015, 0.22), 'head', cells=24, material=plastic('#2c3577', '#20265c'))
    mesh(capsule((0, 0.1, 0.22), (0, 0.17, 0.21), 0.035, 0.01), 'beak', cells=24, material=plastic('#ffab2e'))


def fans(shirts, dice):
    """Every other one wears a cap."""
    looks = [
        (shirt, skin, dice.choice(HAIRS if cheering else shirts), cheering)
        for shirt in shirts
        for skin in SKINS
        for cheering in (False, True)
    ]
    return [Stamp(fan, *look) for look in looks]


def penguins(scarves, _dice):
    return [Stamp(penguin, scarf) for scarf in scarves]


def stands(step, people=fans):
    """Three rows of spectators behind each goal, in the colours of the side that plays there."""
    dice = random.Random(3)
    for end, shirts in ((1, OTHER), (-1, OWN)):
        guests = people((*shirts, '#ffc93a'), dice)
        for row in range(3):
            y, high = end * (EDGE + 0.25 + row * 0.5), 0.05 + 0.1 * row
            paved(10.0, 0.49, step, 0, y, high)
            for i in range(20):
                if dice.random() < 0.9:
                    x = -4.6 + i * 0.485 + dice.uniform(-0.04, 0.04)
                    guest = dice.choice(guests)
                    guest.at(
                        x, y + dice.uniform(-0.04, 0.04), high + 0.1, (180 if end > 0 else 0) + dice.uniform(-20, 20)
                    )


# ---------------------------------------------------------------- plants
def round_tree(colour, foot):
    balls = [sphere(0.3).at(0.2 * math.cos(i * 1.2566), 0.2 * math.sin(i * 1.2566), 0.3) for i in range(5)]
    mesh(melt(*balls, sphere(0.3).at(0, 0, 0.5), 0.08), 'tree', cells=56, material=leaves(colour, foot))


def fir():
    """Three tiers with snow on them."""
    for radius, high in ((0.46, 0.1), (0.34, 0.4), (0.2, 0.7)):
        tier = lathe([(0, 0), (radius, 0), (radius * 0.3, 0.4), (0, 0.42)], 0.05).flute(9, 0.12)
        mesh(tier.at(0, 0, high), 'fir', cells=60, material=leaves('#2f9a93', '#17626f'))
        cap = lathe([(0, 0.14), (radius * 0.74, 0.14), (radius * 0.24, 0.45), (0, 0.47)], 0.05).flute(7, 0.16)
        mesh(cap.at(0, 0, high), 'snow', cells=60, material=plastic('#f6fbff', '#cfe4fa'))


def palm():
    for i in range(8):
        turn = math.radians(45 * i + 8)
        leaf = ellipsoid(0.36, 0.12, 0.05).turn(0, 24, 0).at(0.36, 0, 0.9).turn(0, 0, math.degrees(turn))
        mesh(leaf, 'leaf', cells=50, material=leaves(('#3fbf74', '#2fa566')[i % 2], '#1c7a58'))
    mesh(sphere(0.07).at(0.08, 0, 0.98).ring(3), 'nuts', cells=40, material=plastic('#a5653a'))


def shrub(colour):
    mesh(ellipsoid(0.2, 0.2, 0.14), 'shrub', cells=30, material=leaves('#4fbf62', '#2b8a54'))
    blossom = sphere(0.05).at(0.12, 0, 0.1).ring(5) | sphere(0.055).at(0, 0, 0.14)
    mesh(blossom, 'blossom', cells=60, material=plastic(colour))


# ---------------------------------------------------------------- objects
def car(colour):
    """Along x."""
    mesh(melt(ellipsoid(0.5, 0.24, 0.16), 0.02), 'car', cells=60, material=materials.toy(colour, rough=0.2, coat=0.9))
    roof = mesh(ellipsoid(0.27, 0.19, 0.12).at(-0.04, 0, 0.14), 'glass', cells=40, material=materials.ink('#2c3468'))
    place(roof)
    mesh(ellipsoid(0.16, 0.15, 0.1).at(-0.05, 0, 0.2), 'roof', cells=30, material=plastic(colour))
    mesh(sphere(0.05).at(0.43, 0.13, 0.04).mirror(1), 'lamps', cells=40, material=materials.light('#fff2b8', 1))


def parasol(colour):
    for i in range(8):
        wedge = [(0, 0)] + [
            (0.55 * math.cos(math.radians(a)), 0.55 * math.sin(math.radians(a))) for a in (45 * i, 45 * i + 45)
        ]
        part = plate(rounded(wedge, 0.02), 0.05, 0.012, plastic(colour if i % 2 else '#fffaf0'))
        place(part, z=0.7)
    mesh(sphere(0.07).at(0, 0, 0.74), 'knob', cells=24, material=materials.gold())


def towel(colour):
    place(plate(rounded(rectangle(0.42, 0.8), 0.06), 0.04, 0.012, plastic(colour)), z=0.03)
    for y in (-0.22, 0.22):
        place(plate(rectangle(0.4, 0.09), 0.04, 0.01, plastic('#fffaf0')), 0, y, 0.036)


def tower(width, depth, colour, lamp):
    """A roof with a lit edge."""
    place(rounded_box(width, depth, 0.8, 0.07, material=plastic(colour)), z=0.2)
    place(rounded_box(width - 0.1, depth - 0.1, 0.8, 0.04, material=materials.light(lamp, 0.35)), z=0.215)
    place(rounded_box(width - 0.17, depth - 0.17, 0.8, 0.04, material=plastic(colour)), z=0.24)
    place(rounded_box(width * 0.3, depth * 0.3, 0.8, 0.04, material=plastic('#5a62c4')), width * 0.16, depth * 0.1, 0.3)


# ---------------------------------------------------------------- places
def garden():
    stands(plastic('#2f64c4', '#2450a4'))
    trees = [Stamp(round_tree, *colours) for colours in (('#63c964', '#2d8a58'), ('#8ad45c', '#3f9a55'))]
    shrubs = [Stamp(shrub, colour) for colour in ('#ff8fb8', '#ffd23f', '#ffffff')]
    for end in (1, -1):
        for i in range(23):
            shrubs[i % 3].at(-5.06 + i * 0.46, end * 9.98, 0.02, 25 * i)
        for i, (x, y, size) in enumerate(
            (
                (-4.75, 10.75, 1.15),
                (-3.6, 11.5, 0.9),
                (4.75, 10.75, 1.15),
                (3.6, 11.5, 0.9),
                (-5.0, 11.75, 1),
                (5, 11.75, 1),
            )
        ):
            trees[i % 2].at(x, end * y, 0, 40 * i, size)
        pool = rounded(star(8, 0.95, 0.73), 0.04)
        place(plate(pool, 0.3, 0.05, plastic('#e9f1ff', '#b9cdf4')), 0, end * 11, -0.05)
        water = rounded(star(8, 0.78, 0.6), 0.04)
        place(plate(water, 0.3, 0.02, materials.toy('#28c4e8', rough=0.1, coat=1)), 0, end * 11, -0.03)


def street():
    stands(plastic('#f0883a', '#c25f2c'))
    dice = random.Random(5)
    road, kerb, paint = plastic('#4a5078'), plastic('#9aa3cc', '#7a83b0'), plastic('#ffe08a')
    cars = [Stamp(car, colour) for colour in ('#ffc52e', '#ff5f5f', '#38c2d8', '#f4f1ff', '#7a5cf0')]
    trees = Stamp(round_tree, '#6cc46a', '#2f8a60')
    for end in (1, -1):
        paved(11.4, 2.0, road, 0, end * 11.1, -0.02)
        paved(11.4, 0.12, kerb, 0, end * 10.06, 0.04)
        for i in range(8):
            paved(0.7, 0.07, paint, -4.9 + i * 1.4, end * 11.1, -0.01)
        for lane, turn in ((10.6, 0), (11.62, 180)):
            x = -4.6 + dice.random()
            while x < 5:
                dice.choice(cars).at(x, end * lane, 0.1, turn, 1.05)
                x += dice.uniform(1.5, 2.6)
        for x in (-5.1, 5.1):
            trees.at(x, end * 9.6, 0, 0, 0.7)


def snowfield():
    stands(plastic('#eaf5ff', '#b4d2f2'), penguins)
    dice = random.Random(8)
    tree = Stamp(fir)
    skaters = penguins(('#ff5a5f', '#ffc93a', '#35c9dc'), dice)
    pond = materials.toy('#7cc8f2', '#5fb2e8', rough=0.15, coat=1)
    for end in (1, -1):
        shape = [(1.9 * math.cos(i * 0.2618), 0.75 * math.sin(i * 0.2618)) for i in range(24)]
        place(plate(shape, 0.2, 0.03, plastic('#f6fbff', '#cfe4fa')), 0, end * 11, -0.08)
        place(plate([(x * 0.92, y * 0.86) for x, y in shape], 0.2, 0.01, pond), 0, end * 11, -0.065)
        for i, x in enumerate((-1.1, 0.1, 1.0)):
            skaters[i].at(x, end * (11 + 0.25 * (i % 2)), 0.16, 130 * i, 1.3)
        for x, y, size in ((-4.9, 10.5, 1.25), (-3.9, 11.2, 1), (-4.9, 11.7, 1.1), (-2.7, 11.7, 0.8)):
            tree.at(x, end * y, 0, dice.uniform(0, 90), size)
            tree.at(-x + 0.1, end * (y + 0.1), 0, dice.uniform(0, 90), size)


def skyline():
    stands(plastic('#5a3fc0', '#3d2a92'))
    dice = random.Random(11)
    for end in (1, -1):
        for row, depth in ((10.45, 0.95), (11.55, 0.95)):
            x = -5.6
            while x < 5.4:
                width = dice.uniform(0.8, 1.5)
                for part in group(tower, width, depth, '#2c3186', dice.choice(('#ff6fd0', '#54e8ff', '#ffb45c'))):
                    part.matrix_world = Matrix.Translation((x + width / 2, end * row, 0)) @ part.matrix_basis
                x += width + 0.16


def beach():
    dice = random.Random(4)
    stands(plastic('#f2c98a', '#d9a261'))
    umbrellas = [Stamp(parasol, colour) for colour in ('#ff5f5f', '#19b6d8', '#ffb52e')]
    towels = [Stamp(towel, colour) for colour in ('#38b8e0', '#ff7f6a', '#8a6cf0')]
    tree = Stamp(palm)
    for end in (1, -1):
        for i, x in enumerate((-3.4, -1.2, 1.2, 3.4)):
            umbrellas[(i + (end > 0)) % 3].at(x - 0.25, end * 10.4, 0, 20 * i)
            towels[i % 3].at(x + 0.55, end * 10.42, 0, dice.uniform(-15, 15))
        for x in (-4.95, 4.95):
            tree.at(x, end * 10.45, 0, dice.uniform(0, 45), 1.2)
