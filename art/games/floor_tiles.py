"""Faces of the colour floor's tiles, each with the sign of its colour, for players who cannot tell the colours apart.
    blender -b -P art/run.py -- games/floor_tiles.py OUT [red] [blue] [yellow] [green] [white]"""

import numpy as np
from studio import scene
from studio.finishing import star_outline
from studio.patterns import blend, noise, smooth_step

SIZE = 512
COLORS = {'red': '#d52748', 'blue': '#145de0', 'yellow': '#e8af13', 'green': '#129252', 'white': '#e9eef5'}


def rounded_square(x, y, half, corner):
    """Distance to its edge, negative inside; like all signs here in a tile from -1 to 1."""
    out_x, out_y = np.abs(x) - half + corner, np.abs(y) - half + corner
    return np.hypot(np.maximum(out_x, 0), np.maximum(out_y, 0)) + np.minimum(np.maximum(out_x, out_y), 0) - corner


def flower(x, y):
    """Four round petals."""
    return np.minimum(np.hypot(np.abs(x) - 0.2, y), np.hypot(x, np.abs(y) - 0.2)) - 0.25


def sun(x, y):
    rays = 0.06 * np.cos(12 * np.arctan2(y, x))
    return np.hypot(x, y) - 0.4 - rays


def leaf(x, y):
    """Where two circles overlap, standing upright."""
    return np.hypot(np.abs(x) + 0.34, y) - 0.62


SIGNS = {
    'red': lambda x, y: star_outline(x, y, 0.34),
    'blue': flower,
    'yellow': sun,
    'green': leaf,
    'white': lambda x, y: star_outline(x, y, 0.34),
}


def raised(away, soft=0.05):
    return smooth_step(soft, -soft, away)


def height(name, x, y):
    """A soft border, a panel sunk into it, and the sign on the panel inside a thin ring."""
    sign = SIGNS[name](x, y)
    panel = rounded_square(x, y, 0.8, 0.2)
    ring = np.abs(sign - 0.14) - 0.018
    return -0.09 * raised(panel, 0.04) + 0.08 * raised(sign, 0.04) + 0.025 * raised(ring, 0.025)


def face(name):
    y, x = np.mgrid[1 : -1 : SIZE * 1j, -1 : 1 : SIZE * 1j]
    color = np.array([int(COLORS[name][i : i + 2], 16) / 255 for i in (1, 3, 5)])
    surface = height(name, x, y)
    rise_y, rise_x = np.gradient(surface, 2 / SIZE)
    # Light from the top left; rows run downwards.
    light = np.clip((rise_x * 0.6 + rise_y * 0.8) * 0.22, -0.5, 0.5)
    worn = (noise(x, y, 3, 1) - 0.5) * 0.1 + (noise(x, y, 12, 2) - 0.5) * 0.05
    edge = smooth_step(0.86, 1.05, np.maximum(np.abs(x), np.abs(y)))
    picture = blend(color * np.ones(x.shape + (3,)), np.ones(3), np.clip(light + worn * 0.6, 0, 1))
    picture = blend(picture, color * [0.3, 0.2, 0.4], np.clip(-light * 1.1 - worn * 0.6, 0, 1))
    sign = raised(SIGNS[name](x, y), 0.03) * (0.22 if name != 'white' else 0.05)
    picture = blend(picture, np.ones(3), sign)
    panel = raised(rounded_square(x, y, 0.8, 0.2), 0.03) * (0.14 if name != 'white' else 0.05)
    picture = blend(picture, color * [0.55, 0.5, 0.65], panel * (1 - sign))
    return blend(picture, np.ones(3), edge * 0.16)


def main(out, *names):
    scene.begin()
    for name in names or COLORS:
        scene.save(np.dstack([face(name), np.ones((SIZE, SIZE))]), f'{out}/{name}.png')
