"""The word mark with the hoopoe above it, and the emblem of the app.
blender -b -P art/run.py -- app/brand.py [out folder] [logo | emblem]"""

import math

import numpy as np
from app import mascot
from app.mascot_moods import MOODS
from studio import finishing, materials, scene
from studio.meshes import mesh
from studio.objects import group, pose
from studio.outlines import arc, star
from studio.shapes import melt, prism, Shape, tube

STROKE, GAP = 0.2, 0.385  # half of a stroke's width; from one letter's last middle line to the next one's first


# letter: width of its middle lines, strokes as (x, z) points
LETTERS = [
    (0.86, [[(0, 0), (0, 1.42), (0.86, 0), (0.86, 1.42)]]),
    (0.70, [[(0, 0.98), *arc((0.35, 0.36), (0.35, 0.36), 180, 360, 14), (0.70, 0.98)], [(0.70, 0.98), (0.70, 0)]]),
    (0.84, [[(0, 0.98), (0.42, 0.02), (0.84, 0.98)]]),
    (0.80, [arc((0.40, 0.49), (0.40, 0.49), 0, 360, 26), [(0.80, 0.98), (0.80, 0)]]),
    (0.50, [[(0, 0.98), (0, 0)], [(0, 0.52), (0.10, 0.80), (0.28, 0.95), (0.50, 0.95)]]),
    (0.94, [arc((0.47, 0.49), (0.47, 0.49), 0, 360, 28)]),
]


def word(letter_lines):
    """Balloon letters on a dark base that connects them; returns the star beside them."""
    x, letters = 0, []
    total = sum(width for width, _ in letter_lines) + (len(letter_lines) - 1) * GAP
    lift = lambda x: 0.26 * math.cos((x - total / 2) / total * 2.6)
    for width, strokes in letter_lines:
        letters.append([[(x + a - total / 2, 0, b + lift(x + a)) for a, b in stroke] for stroke in strokes])
        x += width + GAP
    face = materials.toy('#ffe27a', '#ff8f1c', rough=0.2, coat=0.8, glow=0.5)
    for strokes in letters:
        tubes = [tube(stroke, STROKE) for stroke in strokes]
        mesh(melt(*tubes, 0.05) if len(tubes) > 1 else tubes[0], 'letter', cells=130, material=face)
    cushion(sum(letters, []))
    light_blue = materials.toy('#7ff6ff', '#16a6dc', rough=0.2, coat=0.8, emit=0.3)
    ornament = mesh(prism(star(8, 0.17, 0.13), 0.14, 0.04).turn(90), 'star', cells=60, material=light_blue)
    ornament.location = (total / 2 - 0.47, -0.04, 0.49 + 0.26 * math.cos(1.3 - 0.47 / total * 2.6))
    return ornament


def cushion(strokes):
    lines = [tube([(x, 0, z) for x, _, z in stroke], 0) for stroke in strokes]

    def distance(points):
        flat = points * np.array([1, 0, 1], np.float32)
        side = np.min([line(flat) for line in lines], axis=0) - (STROKE + 0.07)
        return np.hypot(np.maximum(side, 0), np.maximum(np.abs(points[:, 1] - 0.12) - 0.1, 0)) - 0.07

    blue = materials.toy('#2b62c4', '#1b2f86', rough=0.3, coat=0.6)
    mesh(Shape(distance), 'cushion', cells=300, material=blue, bound=4)


def hoopoe(arms):
    MOODS['brand'] = {**MOODS['greeting'], 'left': arms, 'right': arms}
    mascot.build('brand')


def logo(path):
    scene.begin(128)
    pose(group(hoopoe, 'up'), 0.05, 0.9, 0.40, scale=1.74)
    word(LETTERS)
    scene.lights(center=(0, 0, 1.5), radius=2.9)
    scene.camera(pitch=3, yaw=0, lens=110, look=(0, 0, 1.98), scale=7.15)
    scene.shoot(path, (690, 460), oversample=2)


def emblem(path):
    """The app's icon: the hoopoe's face on blue. Opaque, because operating systems round the corners themselves."""
    scene.begin(160)
    hoopoe('rest')
    scene.lights(yaw=0, center=(0, 0, 1), radius=1.15)
    scene.camera(pitch=3, yaw=-12, lens=95, look=(0.02, 0, 1.33), scale=1.78)
    scene.shoot(path, 512, finish=finishing.stage('#1457b8', '#3fc6f6', star=0.16, glow=0.3, center=(0.5, 0.5)))


def main(out, *names):
    pictures = dict(logo=logo, emblem=emblem)
    for name in names or pictures:
        pictures[name](f'{out}/{name}.png')
