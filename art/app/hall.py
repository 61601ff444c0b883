"""The lobby's background: a quiet courtyard at night; upright for the lobby, wide for the header of the rooms list.
blender -b -P art/run.py -- app/hall.py [out folder] [lobby | header]
"""

import numpy as np
from castle.masonry import MATERIALS, mix_materials, panel
from studio import finishing, materials, scene
from studio.meshes import mesh, rounded_box
from studio.objects import duplicate, group, place, pose
from studio.outlines import arch, star
from studio.shapes import capsule, ellipsoid, lathe, melt, prism, torus


def bay(x, width=2.3):
    """A blind arch of the arcade with a lit niche."""
    panel(arch(width * 0.84, 2.80, 0.6), 0.16, 0.06, 'tile', x, -0.30, cells=120)
    panel(arch(width * 0.70, 2.555, 0.6), 0.14, 0.05, 'niche', x, -0.37, cells=110)


def lantern():
    profile = [(0, 0), (0.16, 0.03), (0.27, 0.26), (0.20, 0.52), (0, 0.56)]
    glass = lathe(profile, [0.02, 0.06, 0.16, 0.08, 0.02]).flute(8, 0.08)
    mesh(glass, 'glass', cells=70, material=materials.toy('#ffc94f', '#ff8a24', emit=0.75, coat=0))
    gold = MATERIALS['gold']
    for radius, height in ((0.17, 0.0), (0.20, 0.53)):
        place(mesh(torus(radius, 0.045), 'ring', cells=50, material=gold), z=height)
    mesh(lathe([(0, 0.53), (0.21, 0.53), (0.08, 0.72), (0, 0.80)], 0.04), 'cap', cells=50, material=gold)
    mesh(capsule((0, 0, 0.78), (0, 0, 6), 0.018), 'chain', cells=160, material=gold)


def lit_lantern(x, y, z, size):
    pose(group(lantern), x, y, z, scale=size)
    scene.flame((x, min(y + 0.9, -0.75), z + 0.15), 120 * size)


def cypress_in_pot(x, y):
    pot = lathe([(0, 0), (0.26, 0), (0.36, 0.3), (0.27, 0.52), (0.33, 0.58), (0, 0.55)], 0.05)
    place(mesh(pot, 'pot', cells=70, material=MATERIALS['coral']), x, y)
    tree = melt(ellipsoid(0.27, 0.27, 0.62).at(0, 0, 1.05), capsule((0, 0, 1.2), (0, 0, 1.75), 0.12, 0.03), 0.25)
    green = materials.toy('#3fae78', '#1c6a68', rough=0.55, coat=0.1, glow=0.3)
    place(mesh(tree, 'cypress', cells=60, material=green), x, y)


def wide_front():
    for i in range(-3, 4):
        bay(i * 2.3)
    for x in (-3.45, -1.15, 1.15, 3.45):
        lit_lantern(x, -0.9, 2.55, 0.8)


def tall_front():
    panel(arch(3.0, 3.5, 0.6), 0.2, 0.07, 'gold', 0, -0.28, cells=150)
    panel(arch(2.78, 3.36, 0.6), 0.2, 0.06, 'tile', 0, -0.32, cells=150)
    panel(arch(2.3, 3.0, 0.6), 0.2, 0.05, 'niche', 0, -0.38, cells=150)
    for side in (-1, 1):
        bay(side * 2.75, 2.1)
        lit_lantern(side * 1.42, -2.2, 3.1, 0.9)
        cypress_in_pot(side * 1.75, -0.95)


def courtyard(front):
    mix_materials()
    MATERIALS.update(
        night=materials.toy('#3f74d8', '#2a4fb4', rough=0.6, coat=0.05, glow=0.1),
        niche=materials.toy('#2a55b4', '#182c78', rough=0.5),
        floor=materials.toy('#3a62c0', '#3a62c0', rough=0.35, coat=0.3, glow=0.1),
        inlay=materials.toy('#2fb4cc', '#2fb4cc', rough=0.3, coat=0.5),
        dark=materials.toy('#2b4698', '#2b4698', rough=0.4, coat=0.3),
    )
    place(rounded_box(26, 0.5, 9, 0.05, material=MATERIALS['night']), 0, 0, 4.5)
    place(rounded_box(26, 26, 0.2, 0.02, material=MATERIALS['floor']), 0, -12, -0.1)
    for z in (3.75, 4.1):
        place(rounded_box(26, 0.14, 0.12, 0.04, material=MATERIALS['tile']), 0, -0.28, z)
    stud = panel(star(8, 0.16, 0.122), 0.08, 0.02, 'gold', cells=50)
    for i in range(-8, 9):
        place(duplicate(stud), i * 0.62, -0.28, 3.925)
    stud.hide_render = True
    front()
    for radius, height, material in (
        (2.3, 0, 'inlay'),
        (2.14, 0.006, 'floor'),
        (1.1, 0.012, 'gold'),
        (0.98, 0.018, 'dark'),
    ):
        inlay = prism(star(8, radius, radius * 0.765), 0.03, 0.01)
        place(mesh(inlay, 'star', cells=160, material=MATERIALS[material]), 0, -3.9, height)


def shade(top, bottom):
    """Darkens both ends, where the app shows text, and tints everything night blue."""
    night, warm = np.array([0.055, 0.10, 0.24], np.float32), np.array([1, 0.72, 0.4], np.float32)

    def finish(picture):
        height, width = picture.shape[:2]
        colours = picture[..., :3]
        hot = np.clip((colours.max(2, keepdims=True) - 0.86) / 0.14, 0, 1) * colours * warm
        halo = np.clip(0.5 * finishing.blur(hot, width / 70) + 1.1 * finishing.blur(hot, width / 16), 0, 1)
        lit = 1 - (1 - np.clip(colours, 0, 1)) * (1 - halo)
        down = np.linspace(0, 1, height, dtype=np.float32)[:, None, None]
        dark = 0.06 + top * np.clip(1 - down / 0.28, 0, 1) ** 1.5 + bottom * np.clip((down - 0.55) / 0.45, 0, 1) ** 1.3
        return np.concatenate([lit * (1 - dark) + night * dark, np.ones_like(picture[..., 3:])], 2)

    return finish


def picture(name, path):
    wide = name == 'header'
    scene.begin(128)
    courtyard(wide_front if wide else tall_front)
    scene.lights(center=(0, -2, 2), radius=4.4, key=0.24, rim=0.14, fill=0.66)
    if wide:
        scene.camera(pitch=3, yaw=0, lens=60, look=(0, 0, 2.35), scale=9.2)
        scene.shoot(path, (1080, 420), finish=shade(0.25, 0.5))
    else:
        scene.camera(pitch=9, yaw=0, lens=62, look=(0, -1, 1.70), scale=8.0)
        scene.shoot(path, (1080, 1920), finish=shade(0.35, 0.45))


def main(out, *names):
    for name in names or ('lobby', 'header'):
        picture(name, f'{out}/hall-{name}.png')
