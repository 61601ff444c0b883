"""Surroundings of the colour floor: a palace's courtyard at night around a deep shaft.
    blender -b -P art/run.py -- games/night_palace.py OUT [facade] [shaft] [paving]

Taken straight from the front, so that each picture covers a flat wall and repeats sideways."""

import numpy as np
from studio import materials, scene
from studio.finishing import star_outline
from studio.meshes import plate, rounded_box, turned
from studio.objects import group, pose
from studio.outlines import arch, star
from studio.patterns import blend, smooth_step

BAY = 9.0  # width of one repetition of the facade
FACADE_HEIGHT = 12.0
SHAFT_WIDTH, SHAFT_HEIGHT = 9.41, 14.4


def upright(outline, depth, y, edge, material):
    """A plate standing in the picture's plane, its front at `y`."""
    for part in group(lambda: plate(outline, depth, edge, material)):
        pose([part], 0, y + depth / 2, 0, (90, 0, 0))
        yield part


def stand(outline, depth, y=0.0, edge=0.06, material=None, x=0.0, z=0.0):
    for part in upright([(px + x, pz + z) for px, pz in outline], depth, y, edge, material):
        return part


def opened(width, height, opening):
    """A wall with an arch that is open at the bottom."""
    return [(-width / 2, height), (-width / 2, 0), *reversed(opening), (width / 2, 0), (width / 2, height)]


def lantern(x, y, z, size, power):
    body = materials.light('#ffb44a', 9)
    turned(
        [(0.05, -0.5 * size), (0.3 * size, -0.3 * size), (0.3 * size, 0.25 * size), (0.04, 0.55 * size)],
        0.05 * size,
        24,
        material=body,
        at=(x, y, z),
    )
    scene.flame((x, y - 0.3, z), power)


def bay(x):
    stone = materials.toy('#5a5fa8', '#3b3a7c', rough=0.6, coat=0.1)
    tile = materials.toy('#1fb6c4', '#0f6fa0', rough=0.25, coat=0.8)
    gold = materials.gold()
    inside = materials.toy('#b5562e', '#7a2f3a', rough=0.7, coat=0)
    opening = arch(4.2, 5.3)
    stand(opened(BAY, 7.2, opening), 1.4, 0, 0.08, stone, x)
    stand(opened(5.3, 6.1, arch(4.3, 5.35)), 0.4, -0.28, 0.08, tile, x)
    stand([(-2.8, 0), (2.8, 0), (2.8, 6.4), (-2.8, 6.4)], 0.2, 1.4, 0.02, inside, x)
    lantern(x, 0.7, 3.6, 1.0, 260)
    for side in (-1, 1):
        stand(arch(1.0, 2.6), 0.1, -0.05, 0.04, tile, x + side * 3.55, 2.6)
        stand(star(8, 0.34, 0.26), 0.14, -0.12, 0.04, gold, x + side * 3.55, 1.5)
        turned(
            [(0.42, 0), (0.42, 0.5), (0.28, 0.7), (0.28, 6.6), (0.45, 6.9), (0.45, 7.2)],
            0.06,
            32,
            material=stone,
            at=(x + side * BAY / 2, -0.1, 0),
        )
    rounded_box(BAY + 0.1, 0.5, 0.3, 0.08, gold).location = (x, -0.2, 7.2)
    rounded_box(BAY + 0.1, 0.4, 0.6, 0.08, tile).location = (x, -0.12, 6.75)
    for place in range(6):
        stand(arch(1.15, 1.1), 0.5, 0, 0.08, stone, x + (place - 2.5) * BAY / 6, 7.3)
    dome = [(2.1, 0), (2.1, 0.7), (2.45, 1.4), (2.2, 2.4), (1.2, 3.3), (0.25, 3.9), (0, 4.1)]
    turned(dome, 0.25, 64, material=tile, at=(x, 4, 7.2))
    turned([(0.12, 0), (0.28, 0.3), (0.08, 0.5), (0, 1.0)], 0.04, 24, material=gold, at=(x, 4, 11.05))


def night(moon, glow):
    scene.sun((0.7, 1, -1.1), moon, '#a9c4ff', 0.1)
    scene.sky(glow)


def facade(out):
    scene.begin(160)
    for x in (-BAY, 0, BAY):
        bay(x)
    night(1.6, 0.22)
    scene.camera(0, parallel=True, look=(0, 0, FACADE_HEIGHT / 2), scale=FACADE_HEIGHT)
    scene.shoot(f'{out}/facade.png', (768, 1024))


def shaft(out):
    """Cool light from above, and the glow of the depth from below."""
    scene.begin(160)
    stone = materials.toy('#5d62b4', '#5d62b4', rough=0.65, coat=0.05)
    inside = materials.toy('#4a3f8e', '#4a3f8e', rough=0.8, coat=0)
    trim = materials.toy('#1fb6c4', '#1fb6c4', rough=0.3, coat=0.6)
    column, tier = SHAFT_WIDTH / 3, SHAFT_HEIGHT / 3
    for i in range(-2, 3):
        for j in range(3):
            x, z = i * column, j * tier
            stand(opened(column + 0.02, tier - 0.5, arch(1.9, 3.2)), 0.9, 0, 0.06, stone, x, z)
            stand(opened(2.5, 3.7, arch(1.98, 3.25)), 0.2, -0.14, 0.05, trim, x, z)
            stand([(-1.3, 0), (1.3, 0), (1.3, 3.9), (-1.3, 3.9)], 0.2, 0.9, 0.02, inside, x, z)
            if (i + j) % 2 == 0:
                lantern(x, 0.45, z + 1.6, 0.55, 30 + 12 * j)
    for j in range(4):
        rounded_box(4 * SHAFT_WIDTH, 1.6, 0.5, 0.1, stone).location = (0, 0.45, j * tier - 0.25)
    scene.disc_lamp('deep', (0, -5, -5), (0, 0, 4), 14, 5200, '#ff4a2a')
    scene.disc_lamp('moon', (0, -8, 22), (0, 0, 12), 10, 1500, '#9fc0ff')
    scene.sky(0.12)
    scene.camera(0, parallel=True, look=(0, 0, SHAFT_HEIGHT / 2), scale=SHAFT_HEIGHT)
    scene.shoot(f'{out}/shaft.png', (669, 1024))


def paving(out):
    """Eight-pointed stars and crosses, as on old Persian walls; repeats in both directions."""
    size = 512
    y, x = np.mgrid[1 : -1 : (size + 1) * 1j, -1 : 1 : (size + 1) * 1j][:, :-1, :-1]
    # Stars in the corners and the middle; what is left between them are crosses.
    edge = np.minimum(star_outline(x, y, 0.46), star_outline(1 - np.abs(x), 1 - np.abs(y), 0.46))
    inner = star_outline(x, y, 0.46) < star_outline(1 - np.abs(x), 1 - np.abs(y), 0.46)
    joint = smooth_step(0.035, 0.0, np.abs(edge))
    star_color, other, cross = (np.array(c) / 255 for c in ((44, 104, 150), (70, 78, 158), (46, 48, 112)))
    picture = np.where((edge < 0)[..., None], np.where(inner[..., None], star_color, other), cross)
    rise_y, rise_x = np.gradient(smooth_step(0.0, 0.09, np.abs(edge)), 2 / size)
    light = np.clip((rise_x * 0.6 + rise_y * 0.8) * 0.02, -0.3, 0.3)
    picture = blend(picture, np.ones(3), np.clip(light, 0, 1))
    picture = blend(picture, np.array([0.05, 0.04, 0.14]), np.clip(-light + 0.75 * joint, 0, 1))
    scene.begin()
    scene.save(np.dstack([picture, np.ones(x.shape)]), f'{out}/paving.png')


def main(out, *names):
    for make in (facade, shaft, paving):
        if not names or make.__name__ in names:
            make(out)
