"""Splash screen: the castle on its dune, the hoopoe waving in front of it.
blender -b -P art/run.py -- app/splash.py [out folder]
"""

import numpy as np
from app import mascot
from castle import levels, plants
from castle.masonry import bush, mix_materials
from studio import finishing, materials, scene
from studio.materials import linear
from studio.meshes import height_field
from studio.objects import duplicate, group, place, pose
from studio.patterns import blend, noise, smooth_step

SAND = np.array([210, 157, 115], np.float32) / 255  # the page's own colour above and below the picture


def dune(x, y):
    away = np.hypot(x / 1.25, y - 0.6)
    uneven = noise(x, y, 0.35, 4)
    height = -0.10 * np.maximum(away - 2.4, 0) ** 1.35 + (uneven - 0.5) * 0.5 * smooth_step(2.4, 4.5, away)
    ripples = 0.5 + 0.5 * np.sin(y * 5.2 + x * 0.8 + 5 * uneven)
    return height, blend(linear('#f7cf95'), linear('#e7ae74'), 0.35 * ripples * smooth_step(2.6, 4, away))


def castle_on_dune():
    mix_materials()
    levels.level4()
    sand = materials.toy('#f7cf95', paint=True, rough=0.7, coat=0, glow=0.1)
    height_field(dune, -7, 7, -9, 6, 0.05, sand)
    cypress = plants.cypress('#4fbd5e', '#1c7a5c', 70)
    for x, y, size in (
        (-2.75, 1.5, 1.35),
        (-3.25, 0.7, 1.0),
        (2.8, 1.6, 1.3),
        (3.3, 0.8, 1.05),
        (-2.5, 2.6, 1.5),
        (2.45, 2.7, 1.45),
    ):
        height = float(dune(np.array([x]), np.array([y]))[0][0])
        place(duplicate(cypress), x, y, height - 0.1, scale=size)
    cypress.hide_render = True
    for x, y, radius in ((-2.1, -0.6, 0.3), (2.2, -0.5, 0.34), (1.75, -0.85, 0.2)):
        bush(x, y, radius, -0.06, int(radius * 100))
    pose(group(mascot.build, 'greeting', legs=True), -0.95, -3.1, 0.50, 12, 0.66)


def sky(picture):
    """Evening light behind the castle; both ends fade into the page's sand colour."""
    height, width = picture.shape[:2]
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    down = y / height
    x, y = (x - width / 2) / width, (y - height * 0.485) / width
    glow = np.exp(-((np.hypot(x, y) / 0.52) ** 2))[..., None]
    ground = SAND + (np.array([1, 0.905, 0.70], np.float32) - SAND) * glow
    ground = ground + (1 - ground) * 0.3 * finishing.soft_star(x, y, 0.44)[..., None]
    result = picture[..., :3] * picture[..., 3:] + ground * (1 - picture[..., 3:])
    foot = smooth_step(0, 1, (down - 0.74) / 0.13)[..., None]
    return np.concatenate([result * (1 - foot) + SAND * foot, np.ones_like(foot)], 2)


def main(out, *_):
    scene.begin(110)
    castle_on_dune()
    scene.lights(center=(0, 0, 1), radius=4.2, soft=0.6)
    scene.camera(pitch=14, yaw=0, lens=75, look=(0, 0, 1.30), scale=12.6)
    scene.shoot(f'{out}/splash.png', (1080, 2400), finish=sky)
