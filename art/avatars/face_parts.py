"""What all faces share: eyes, smile, soft materials."""

from studio import scene as st
from studio.shapes import *


A = lambda c: np.array(st.rgb(c), np.float32)


def step(x, a, b):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def over(c, colour, t):
    return c + (A(colour) - c) * np.clip(t, 0, 1)[:, None]


def toy(c, **k):
    return st.toy(c, **{**dict(rough=0.42, coat=0.22, glow=0.18), **k})


def solid(shape, colour, n=90, **k):
    return mesh(shape, 'part', n=n, mat=toy(colour, **k))


def pair(shape, colour, n=60, **k):
    return mesh(shape.mirror(0), 'pair', n=n, mat=toy(colour, **k))


def eyes(x=0.27, z=0.0, y=-0.70, size=1.0, ring=None):
    if ring:
        pair(ellipsoid(0.24, 0.1, 0.26).at(x, y + 0.06, z), ring)
    pair(ellipsoid(0.105 * size, 0.06, 0.145 * size).at(x, y, z), '#261c44', rough=0.15, coat=1, glow=0.1)
    for s in (1, -1):
        mesh(
            ellipsoid(0.038, 0.02, 0.042).at(s * x - 0.035, y - 0.055, z + 0.055),
            'shine',
            n=24,
            mat=st.light('#ffffff', 1.2),
        )


def smile(z=-0.31, w=0.20, y=-0.69, open_=False, line='#7a2f42'):
    if open_:
        solid(common(ellipsoid(w, 0.07, 0.15).at(0, y + 0.02, z), plane((0, 0, 1), z), 0.03), '#a32b4c')
    else:
        solid(
            tube([(w * t, y + 0.10 * t * t, z - 0.075 * (1 - t * t)) for t in np.linspace(-1, 1, 11)], 0.026), line, 70
        )
