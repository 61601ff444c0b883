"""Skins with animated or projected textures. The game's material patches read the keys in `extras`."""

import numpy as np
from character.paint import rgb
from studio.model_file import MIRROR, Surface
from studio.patterns import grid_noise, smooth_step
from studio.picture_file import jpeg, png

FACE = ('eyes', 'brows', 'lids', 'mouths')


def noise(x, y, cells, seed):
    """Smooth noise from 0 to 1 that tiles over the unit square."""
    return grid_noise(x * cells, y * cells, np.random.RandomState(seed).rand(cells, cells))


def clouds(x, y, cells, seed):
    return sum(noise(x, y, cells * 2**k, seed + k) / 2 ** (k + 1) for k in range(4)) / 0.9375


def square(size):
    row = (np.arange(size) + 0.5) / size
    return np.meshgrid(row, row)


def ramp(value, *colours):
    """Colour gradient for values from 0 to 1."""
    table = np.array([rgb(c) for c in colours])
    at = np.clip(value, 0, 1) * (len(table) - 1)
    i = np.minimum(at.astype(int), len(table) - 2)
    return table[i] + (table[i + 1] - table[i]) * (at - i)[..., None]


def sky(size, *colours, seed=1, stars=140):
    """A bright cloud band across a dark sky."""
    x, y = square(size)
    band = np.exp(-(((y - 0.5 - 0.25 * (x - 0.5) + 0.22 * (clouds(x, y, 3, seed) - 0.5)) / 0.20) ** 2))
    value = 0.62 * clouds(x, y, 4, seed + 9) ** 1.3 + 0.55 * band * clouds(x, y, 6, seed + 20)
    picture = ramp(value * 1.15, *colours)
    dice = np.random.RandomState(seed)
    for _ in range(stars):
        px, py, glow = *dice.rand(2), dice.choice([0.9, 1.3, 2.4])
        away = ((x - px) ** 2 + (y - py) ** 2) * size * size
        picture = picture + np.exp(-away / glow)[..., None] * 0.9
    return np.clip(picture, 0, 1)


def ripples(size, seed=5):
    """Caustics, 0 to 1: bright lines of light on the floor of a pool."""
    x, y = square(size)
    bend = 0.10 * clouds(x, y, 4, seed)
    lines = [np.abs(noise(x + bend, y + bend * s, c, seed + c) - 0.5) for s, c in ((1, 5), (-1, 7))]
    return np.clip(1 - np.minimum(*lines) / 0.070, 0, 1) ** 1.4


def tiles(size, count=8):
    """Test texture: coloured squares with one to six dots, so that each area can be identified."""
    x, y = square(size)
    i, j = (x * count).astype(int), (y * count).astype(int)
    u, v = x * count - i - 0.5, y * count - j - 0.5
    colours = np.array([rgb(c) for c in ('#2fc4b2', '#3a8ff0', '#7a5ae0', '#f0629a', '#f7a53c', '#6cc84e')])
    picture = colours[(i + 2 * j) % 6]
    number = (i * 5 + j * 3) % 6 + 1
    spots = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 4: [(-1, -1), (1, 1), (-1, 1), (1, -1)]}
    spots |= {3: spots[2] + spots[1], 5: spots[4] + spots[1], 6: spots[4] + [(-1, 0), (1, 0)]}
    for many, places in spots.items():
        for a, b in places:
            dot = smooth_step(0.095, 0.07, np.hypot(u - a * 0.24, v - b * 0.24)) * (number == many)
            picture = picture + (1 - picture) * dot[..., None]
    seam = smooth_step(0.47, 0.485, np.maximum(np.abs(u), np.abs(v)))
    return picture * (1 - 0.35 * seam)[..., None]


def plain(body, picture, quality):
    return [Surface(body.triangles, jpeg(picture[..., :3], quality))]


def dyeable(body, picture, quality):
    """The clothes are black until the game tints the colours of their material. They also shine a little in the tint."""
    clothes = np.logical_or.reduce([body.of(name) for name in ('top', 'sleeves', 'legs')])
    painted = jpeg(picture[..., :3], quality)
    return [
        Surface(body.triangles[~clothes], painted),
        Surface(body.triangles[clothes], painted, glow=painted, roughness=0.6, colour=(0.01, 0.01, 0.01)),
    ]


def stars(body, picture, quality):
    """Only the helmet shows the stars; their texture faces the camera and sways a little."""
    helmet = body.of('hat')
    extras = dict(
        nuvaroCameraFacingTextures='map', nuvaroCameraFacingTextureMotion=dict(map=dict(amplitude=0.05, period=6))
    )
    night = sky(256, '#1c1c5e', '#3b3aa8', '#7a5ae8', '#f48ad8', '#fff0d0', seed=4)
    return [
        Surface(body.triangles[~helmet], jpeg(picture[..., :3], quality)),
        Surface(body.triangles[helmet], jpeg(night, 88), extras, wrap=MIRROR, roughness=0.25),
    ]


def galaxy(*colours, seed):
    """The body is visible through the gaps of its bandages; the game combines both materials into one."""

    def build(body, picture, quality):
        inside = sky(320, *colours, seed=seed, stars=90)
        return [
            Surface(body.triangles, jpeg(inside, 88), dict(nuvaroGalaxyProjection='body'), wrap=MIRROR),
            Surface(body.triangles, png(picture), dict(nuvaroGalaxyProjection='bandage'), clear=True, roughness=0.7),
        ]

    return build


def flowing(picture_of, extras, glows):
    """The animated texture is projected onto the body from the front, without seams; the face keeps its own."""

    def build(body, picture, quality):
        face = np.logical_or.reduce([body.of(name) for name in FACE])
        wet = np.unique(body.triangles[~face])
        high = body.points[:, 1].max()
        body.uv[wet] = np.stack([0.5 + body.points[wet, 0] / high, body.points[wet, 1] / high], 1)
        colour, glow = picture_of()
        water = Surface(body.triangles[~face], jpeg(colour, 88), extras, wrap=MIRROR, roughness=0.2)
        if glows:
            water.glow = jpeg(glow, 84)
        return [water, Surface(body.triangles[face], jpeg(picture[..., :3], 80), roughness=0.3)]

    return build


def water():
    light = ripples(256)
    x, y = square(256)
    base = ramp(0.25 + 0.5 * y + 0.35 * (clouds(x, y, 4, 3) - 0.5), '#0f3fa8', '#1a74d8', '#25bdf0')
    return base + (1 - base) * (light * 0.85)[..., None], ramp(light * 0.6, '#04122e', '#0f4a8a', '#4fd0f0')


SURFACES = dict(
    plain=plain,
    dyeable=dyeable,
    stars=stars,
    ice=galaxy('#0f3f9a', '#1f8fe8', '#7fe4ff', '#ffffff', seed=3),
    lava=galaxy('#3a0a1c', '#a81f1c', '#ff6a1a', '#ffd84a', '#fff6c0', seed=7),
    water=flowing(water, dict(nuvaroAquaWave=True), True),
    counted=flowing(lambda: (tiles(256), None), dict(nuvaroTextureAnimations=dict(map='wave')), False),
)
