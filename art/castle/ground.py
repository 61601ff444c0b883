"""Meadow under the castle of the profile sheet; tiles vertically.
blender -b -P art/run.py -- castle/ground.py [out folder]
"""

import math
import random

import bpy
import numpy as np
from castle import levels, plants
from castle.masonry import MATERIALS, mix_materials
from studio import materials, scene
from studio.materials import linear
from studio.meshes import height_field, mesh
from studio.objects import duplicate, place
from studio.patterns import blend, smooth_step
from studio.shapes import box, capsule, melt, sphere

WIDTH, SIZE = 6.4, (960, 480)
PERIOD = WIDTH * SIZE[1] / SIZE[0] / math.sin(math.radians(levels.PITCH))  # length of ground that one picture shows


def meadow(x, y):
    """Every wave has a whole number of cycles in the period."""
    turn = 2 * np.pi * y / PERIOD
    waves = (
        np.sin(turn + 1.3 * x + np.sin(2 * turn))
        + np.sin(2 * turn - 1.9 * x + 1)
        + 0.7 * np.sin(3 * turn + 2.3 * x + 2)
        + 0.6 * np.sin(1.1 * x + 2 * np.sin(turn))
    )
    high = smooth_step(0, 1, waves / 4 + 0.5)
    return 0.07 * high, blend(linear('#5aac54'), linear('#8ccb5c'), high)


def tuft():
    blades = [capsule((0.03 * i, 0, 0), (0.085 * i, 0.0, 0.2 - 0.025 * abs(i)), 0.035, 0.012) for i in (-1, 0, 1)]
    return mesh(melt(*blades, 0.02), 'tuft', cells=40, material=MATERIALS['leaf'])


def pebbles():
    shape = melt(box(0.34, 0.26, 0.2, 0.08).turn(8, 5, 20), box(0.2, 0.2, 0.14, 0.05).at(0.2, -0.07, -0.02), 0.06)
    return mesh(shape, 'rock', cells=40, material=MATERIALS['rock'])


def meadow_with_flowers():
    mix_materials()
    dice = random.Random(11)
    grass = materials.toy('#90d858', paint=True, rough=0.6, coat=0.05, glow=0.12)
    height_field(meadow, -WIDTH * 0.7, WIDTH * 0.7, -PERIOD * 1.6, PERIOD * 1.6, 0.04, grass)
    grass_tuft, rock = tuft(), pebbles()
    blossom = plants.petals(0.05, 0.06, 0.07) | sphere(0.035).at(0, 0, 0.11)
    flowers = [plants.flower(blossom, colour, 36) for colour in ('#ffffff', '#ff8796', '#ffd24a')]

    def plant(original, x, y, size):
        z = float(meadow(np.array([x]), np.array([y]))[0][0])
        for repeat in (-1, 0, 1):
            place(duplicate(original), x, y + repeat * PERIOD, z, scale=size)

    for _ in range(34):
        plant(grass_tuft, dice.uniform(-3.3, 3.3), dice.uniform(0, PERIOD), dice.uniform(0.8, 1.3))
    for _ in range(7):
        x, y, flower = dice.uniform(-3, 3), dice.uniform(0, PERIOD), dice.choice(flowers)
        for _ in range(4):
            plant(flower, x + dice.gauss(0, 0.2), y + dice.gauss(0, 0.25), dice.uniform(0.8, 1.2))
    for _ in range(5):
        plant(rock, dice.uniform(-3, 3), dice.uniform(0, PERIOD), dice.uniform(0.6, 1))
    for original in (grass_tuft, rock, *flowers):
        original.hide_render = True


def main(out, *_):
    scene.begin(128)
    meadow_with_flowers()
    scene.lights(center=(0, 0, 0), radius=3, key=0, rim=0)
    bpy.data.objects['low'].hide_render = True
    scene.sun((2.6, 2.6, -3.4), 3.1, '#fff0dc', 0.3)
    scene.sun((-2.8, -2.6, -1.6), 0.5, '#9fdcff', 0.3)
    scene.camera(pitch=levels.PITCH, parallel=True, look=(0, 0, 0), scale=WIDTH)
    scene.shoot(f'{out}/ground.png', SIZE)
