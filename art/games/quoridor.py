"""Pawn discs and wall parts of the wall game.
    blender -b -P art/run.py -- games/quoridor.py OUT

Walls stand on the board and are seen from above at a slant: the pale top face lies higher in the
picture, the front face below it. One unit is a wall's thickness on the ground."""

import numpy as np
from games import discs
from mathutils import Matrix
from studio import materials, scene
from studio.meshes import rounded_box
from studio.objects import group, place

LIFT = 1.27  # height of a wall, as displayed in the picture
SLANT = Matrix(((1, 0, 0, 0), (0, 1, 1, 0), (0, 0, 1, 0), (0, 0, 0, 1)))


def wall(x0, x1, y0, y1):
    """A box by two corners on the ground, in the slanted projection."""
    wide, deep, middle = x1 - x0, y1 - y0, ((x0 + x1) / 2, (y0 + y1) / 2)

    def build():
        body = materials.toy('#ff8a24', '#d9481f', rough=0.35, coat=0.5, glow=0.1, emit=0.16)
        place(rounded_box(wide, deep, LIFT, 0.30, material=body), *middle, LIFT / 2)
        place(
            rounded_box(
                wide - 0.34, deep - 0.34, 0.12, 0.055, material=materials.toy('#ffc93c', '#ffb52a', rough=0.4, emit=0.1)
            ),
            *middle,
            LIFT - 0.02,
        )

    for part in group(build):
        part.data.transform(SLANT @ part.matrix_world)
        part.matrix_world = Matrix()


def shoot(path, size, scale, y):
    scene.lights(center=(0, y, 0.6), radius=2.2, above=True, rim=0.35, fill=1.1)
    scene.camera(pitch=90, parallel=True, look=(0, y, 0), scale=scale)
    return scene.shoot(path, size, oversample=2)


def even(strip, axis):
    """Averages the body along the wall, as the game stretches it to any length."""
    return np.repeat(strip.mean(axis, keepdims=True), strip.shape[axis], axis)


def cap(part, body, axis):
    """Blends into the body's colours towards its inner end, so that no seam is visible. `axis` counts from the outer
    end."""
    length = part.shape[axis]
    share = np.clip((np.arange(length) / length - 0.4) / 0.4, 0, 1)
    share = share.reshape([-1 if i == axis else 1 for i in range(3)])
    return part + (np.take(body, [0], axis) - part) * share


def horizontal(out):
    """The caps are 50 : 100; the wall's line on the ground is 22 % above the lower edge."""
    high = 1 + LIFT
    scene.begin(220)
    wall(-1.5 * high + 0.02, 1.5 * high - 0.02, -0.49, 0.49)
    a = shoot(f'{out}/wall_horizontal.png', (600, 200), 3 * high, LIFT / 2)
    body = even(a[:, 250:350], 1)
    for name, part in (
        ('left', cap(a[:, :100], body, 1)),
        ('right', cap(a[:, :499:-1], body, 1)[:, ::-1]),
        ('center', body),
    ):
        scene.save(part, f'{out}/wall_horizontal_{name}.png')


def vertical(out):
    """The caps are 30 : 100. The upper one extends above the wall's box by half its height, as the wall is raised."""
    scene.begin(220)
    wall(-0.49, 0.49, -4.9, 4.6 - LIFT)
    a = shoot(f'{out}/wall_vertical.png', (60, 600), 10, 0)
    body = even(a[250:350], 0)
    for name, part in (('top', cap(a[:200], body, 0)), ('bottom', cap(a[:399:-1], body, 0)[::-1]), ('center', body)):
        scene.save(part, f'{out}/wall_vertical_{name}.png')


def pawn(colour, path):
    scene.begin(200)
    discs.sheared_disc(colour)
    discs.light_from_above()
    scene.camera(pitch=90, parallel=True, look=(0, -0.105, 0), scale=1.92 * 1.1)
    scene.shoot(path, (200, 220))


def main(out, *_):
    horizontal(out)
    vertical(out)
    scene.save(
        np.zeros((1, 1, 4), np.float32), f'{out}/wall_vertical_right.png'
    )  # listed in the asset table, but not displayed
    pawn('blue', f'{out}/disk-blue.png')
    pawn('red', f'{out}/disk-red.png')
