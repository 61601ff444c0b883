"""The first thing a player sees: the castle on its dune, the hoopoe waving before it.
blender -b -P art/run.py -- app/splash.py [out folder]"""

import sys

import bpy
from studio import scene as st
from castle import levels as k
from app import mascot
from castle import landscape as meadow
from studio.shapes import *
from castle.levels import twin
from mathutils import Matrix

SAND = np.array([210, 157, 115], np.float32) / 255  # the page's own colour above and below the picture
A = lambda h: np.array(st.rgb(h), np.float32)


def dune(x, y):
    r = np.hypot(x / 1.25, y - 0.6)
    n = meadow.noise(x, y, 0.35, 4)
    h = -0.10 * np.maximum(r - 2.4, 0) ** 1.35 + (n - 0.5) * 0.5 * meadow.step(r, 2.4, 4.5)
    wave = 0.5 + 0.5 * np.sin(y * 5.2 + x * 0.8 + 5 * n)
    c = A('#f7cf95') + (A('#e7ae74') - A('#f7cf95')) * (0.35 * wave * meadow.step(r, 2.6, 4))[:, None]
    return h, c


def scene():
    k.materials()
    k.level4()
    land(dune, -7, 7, -9, 6, 0.05, st.toy('#f7cf95', paint=True, rough=0.7, coat=0, glow=0.1))
    cypress = mesh(
        melt(ellipsoid(0.27, 0.27, 0.72).at(0, 0, 0.86), capsule((0, 0, 1.2), (0, 0, 1.75), 0.14, 0.03), 0.3),
        'cypress',
        n=70,
        mat=st.toy('#4fbd5e', '#1c7a5c', rough=0.55, coat=0.1, glow=0.35),
    )
    for x, y, s in (
        (-2.75, 1.5, 1.35),
        (-3.25, 0.7, 1.0),
        (2.8, 1.6, 1.3),
        (3.3, 0.8, 1.05),
        (-2.5, 2.6, 1.5),
        (2.45, 2.7, 1.45),
    ):
        twin(cypress).matrix_world = Matrix.Translation(
            (x, y, float(dune(np.array([x]), np.array([y]))[0][0]) - 0.1)
        ) @ Matrix.Scale(s, 4)
    cypress.hide_render = True
    for x, y, r in ((-2.1, -0.6, 0.3), (2.2, -0.5, 0.34), (1.75, -0.85, 0.2)):
        k.bush(x, y, r, -0.06, int(r * 100))
    old = set(bpy.data.objects)
    mascot.build('greeting', legs=True)
    place = Matrix.Translation((-0.95, -3.1, 0.50)) @ Matrix.Rotation(math.radians(12), 4, 'Z') @ Matrix.Scale(0.66, 4)
    for o in set(bpy.data.objects) - old:
        o.matrix_world = place @ o.matrix_world


def sky(a):
    """Evening light behind the castle; both ends run into the page's sand colour."""
    h, w = a.shape[:2]
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    v = y / h
    u = (x - w / 2) / w
    d = (y - h * 0.485) / w
    r = np.hypot(u, d)
    glow = np.exp(-((r / 0.52) ** 2))[..., None]
    bg = SAND + (np.array([1, 0.905, 0.70], np.float32) - SAND) * glow
    sq = lambda t, s: (
        np.maximum(np.abs(u * math.cos(t) - d * math.sin(t)), np.abs(u * math.sin(t) + d * math.cos(t))) - s
    )
    for s, q in ((0.40, 0.20), (0.31, 0.22)):
        bg = bg + (1 - bg) * (np.clip(0.5 - np.minimum(sq(0, s), sq(math.pi / 4, s)) * w, 0, 1) * q)[..., None]
    out = a[..., :3] * a[..., 3:] + bg * (1 - a[..., 3:])
    t = np.clip((v - 0.74) / 0.13, 0, 1)
    t = (t * t * (3 - 2 * t))[..., None]
    return np.concatenate([out * (1 - t) + SAND * t, np.ones_like(t)], 2)


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    st.begin(110)
    scene()
    st.lights(center=(0, 0, 1), radius=4.2, soft=0.6)
    st.camera(pitch=14, yaw=0, lens=75, look=(0, 0, 1.30), scale=12.6)
    st.shoot(f'{a[0] if a else "out"}/splash.png', (1080, 2400), post=sky)
