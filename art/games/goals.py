"""Both football goals, seen straight from above, and the ball's surface.
blender -b -P art/run.py -- games/goals.py OUT
"""

import numpy as np
from covers.balls import patches
from studio import finishing, materials, scene
from studio.materials import rgb
from studio.meshes import mesh
from studio.patterns import smooth_step
from studio.shapes import tube

# In hundredths of a pixel. The goal's front is on the goal line at y = 0, its net behind it at positive y.
HALF, DEEP, HIGH = 1.40, 0.69, 0.26


def goal(side):
    """side: 1 for the goal at the top of the pitch, -1 for the one at the bottom."""
    white = materials.toy('#ffffff', '#d4defa', rough=0.25, coat=0.6)
    bar, back = 0.055, 0.035
    low = HIGH * 0.35
    front = [(-HALF, 0, 0), (-HALF, 0, HIGH), (HALF, 0, HIGH), (HALF, 0, 0)]
    mesh(tube(front, bar, 0.03), 'front', cells=300, material=white)
    end = side * (DEEP - back)
    frame = [(-HALF, 0, HIGH), (-HALF, end, low), (HALF, end, low), (HALF, 0, HIGH)]
    mesh(tube(frame, back, 0.03), 'back', cells=300, material=white)
    cord = materials.toy('#f4f8ff', '#f4f8ff', rough=0.9, coat=0, glow=0)
    sag = lambda x, share: HIGH + (low - HIGH) * share - 0.08 * np.sin(np.pi * share) * (1 - (x / HALF) ** 2)
    columns, rows = np.linspace(-HALF, HALF, 21), np.linspace(0, 1, 6)
    for x in columns[1:-1]:
        mesh(tube([(x, end * s, sag(x, s)) for s in rows], 0.009), 'cord', cells=90, material=cord)
    for s in rows[1:-1]:
        mesh(tube([(x, end * s, sag(x, s)) for x in columns], 0.009), 'cord', cells=340, material=cord)


def ball_surface(path, width=512, height=256, fine=4):
    """The sewn ball unrolled: a full turn from left to right, the poles at the top and the bottom."""
    turn, rise = np.meshgrid(
        (np.arange(width * fine) + 0.5) / (width * fine) * 2 * np.pi,
        np.pi / 2 - (np.arange(height * fine) + 0.5) / (height * fine) * np.pi,
    )
    points = np.stack([np.cos(turn) * np.cos(rise), np.sin(turn) * np.cos(rise), np.sin(rise)], -1).reshape(-1, 3)
    # A white panel at each pole, where the picture is squeezed.
    pole = np.array([1, 1, 1]) / 3**0.5
    side = np.array([1, -1, 0]) / 2**0.5
    dark, gap = patches(points @ np.array([side, np.cross(pole, side), pole]))
    colours = np.where(dark[:, None], rgb('#2c2a63'), rgb('#ffffff'))
    colours = colours + (np.array(rgb('#a9a3d8')) - colours) * (1 - smooth_step(0.012, 0.022, gap))[:, None]
    smooth = colours.reshape(height, fine, width, fine, 3).mean((1, 3)) ** (1 / 2.2)
    scene.save(np.dstack([smooth, np.ones((height, width))]), path)


def main(out, *names):
    for name, side, row in (('goal-top2', 1, 86), ('goal-bottom2', -1, 28)):
        scene.begin(200)
        goal(side)
        scene.lights(center=(0, 0, 0), radius=3, soft=0.35, fill=0.95, rim=0.3, above=True)
        scene.shadow_ground()
        scene.camera(pitch=90, parallel=True, look=(-0.01, (row - 60) / 100, 0), scale=3.94)
        scene.shoot(f'{out}/{name}.png', (394, 120), oversample=3, finish=finishing.trim_shadow(strength=0.6))
    ball_surface(f'{out}/ball-texture.png')
