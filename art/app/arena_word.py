"""The word "Arena" of the home page, in the letters of the logo.
blender -b -P art/run.py -- app/arena_word.py [out folder]
"""

from app.brand import word
from studio import scene
from studio.outlines import arc

LETTERS = [
    (1.04, [[(0, 0), (0.52, 1.42), (1.04, 0)], [(0.24, 0.46), (0.80, 0.46)]]),
    (0.50, [[(0, 0.98), (0, 0)], [(0, 0.52), (0.10, 0.80), (0.28, 0.95), (0.50, 0.95)]]),
    (0.88, [[(0.04, 0.51), (0.86, 0.51)], arc((0.44, 0.49), (0.44, 0.49), 2, 318, 24)]),
    (0.76, [[(0, 0.98), (0, 0)], [*arc((0.38, 0.58), (0.38, 0.38), 180, 0, 14), (0.76, 0)]]),
    (0.84, [arc((0.42, 0.49), (0.42, 0.49), 0, 360, 26), [(0.84, 0.98), (0.84, 0)]]),
]


def main(out, *_):
    scene.begin(128)
    word(LETTERS).location.x += 0.05
    scene.lights(center=(0, 0, 0.8), radius=2.6)
    scene.camera(pitch=3, yaw=0, lens=110, look=(0, 0, 0.82), scale=6.5)
    scene.shoot(f'{out}/arena-logo.png', (640, 270), oversample=2)
