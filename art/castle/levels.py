"""The castle by level and its round stone platform, all in one fixed frame, so that the layers lie over each other.
blender -b -P art/run.py -- castle/levels.py [out folder] [base | 1 | 2 | 3 | 4 | 1+ ...]     '+' = with the platform"""

import sys, random

from studio import scene as st
from castle.masonry import *
from studio.shapes import *

PITCH, WIDTH, LOOK = 35, 6.5, (0, 0, 1.06)  # camera: the home background uses the same pitch
BACK = 1.0  # the castle stands behind the middle: room for the miners in front


# ---------------------------------------------------------------- platform
def platform(r=3.0):
    """Round stone platform, top at z=0: rim of single blocks, paving, inlaid eight-pointed star."""
    turn([(0, -0.55), (r * 0.93, -0.55), (r * 0.96, -0.2), (r * 0.9, -0.02), (0, -0.02)], 0.06, seg=120, mat=M['rock'])
    n = 26
    rnd = random.Random(4)
    tint = [rnd.uniform(0.86, 1.08) for _ in range(n)]
    lift = [rnd.uniform(-0.02, 0.025) for _ in range(n)]
    c = np.array(st.rgb('#d6d0d6'), np.float32)
    for i in range(n):
        a = 360 * i / n
        w = 2 * math.pi * r / n * 0.955
        b = box(0.46, w, 0.62, 0.085)
        t = tint[i]
        o = mesh(
            b,
            'block',
            n=26,
            mat=M['stone'],
            paint=lambda p: np.tile(c * t, (len(p), 1)) * (0.72 + 0.28 * np.clip((p[:, 2:] + 0.3) / 0.5, 0, 1)),
        )
        put(o, r - 0.23, 0, -0.27 + lift[i])
        put(o, 0, 0, 0, a)
    turn([(0, 0), (r * 0.83, 0), (r * 0.83, 0.018), (0, 0.018)], 0.008, seg=120, mat=M['pave'], at=(0, 0, -0.02))
    for R, m in ((r * 0.80, 'tile'), (r * 0.775, 'pave')):
        turn(
            [(0, 0), (R, 0), (R, 0.012), (0, 0.012)],
            0.004,
            seg=120,
            mat=M[m],
            at=(0, 0, -0.008 if m == 'tile' else -0.005),
        )
    fl = lambda R, q, z, m: put(mesh(prism(star(8, R, R * q), 0.03, 0.01), 'inlay', n=150, mat=M[m]), 0, -0.55, z)
    fl(1.5, 0.765, -0.006, 'tile')
    fl(1.36, 0.765, -0.002, 'pave')
    fl(0.62, 0.765, 0.0, 'blue')
    fl(0.5, 0.765, 0.004, 'gold')


# ---------------------------------------------------------------- levels
def level1():
    y = BACK
    wall(-1.25, 1.25, y + 0.1, 0.62)
    tower(-1.3, y, 0.42, 0.95, 'merlons', yaws=(8,))
    tower(1.3, y, 0.42, 0.95, 'merlons', yaws=(-8,))
    tower(0, y + 0.55, 0.62, 1.35, 'dome', win=0)
    portal(0, y - 0.12, 1.0, 1.05, 0)
    flag(-1.3, y, 0.92, 0.62)
    steps(0, y - 0.42, 0.9, 2)
    bush(-0.78, y - 0.3, 0.2, seed=2)
    bush(0.8, y - 0.32, 0.24, seed=5)


def steps(x, y, w, n=3, z=0.2):
    """Stair with its top at z, starting at the wall face y and coming forward."""
    for i in range(n):
        h = z * (n - i) / n
        put(
            rbox(w + 0.2 * i, 0.36, h + 0.1, 0.04, mat=M['wall' if i % 2 else 'wall2']),
            x,
            y - 0.12 - 0.17 * i,
            h / 2 - 0.05,
        )


def level2():
    y = BACK
    wall(-1.5, 1.5, y + 0.05, 0.74)
    for s in (-1, 1):
        tower(s * 1.5, y - 0.05, 0.43, 1.05, 'dome', 'blue', yaws=(-10 * s,))
    tower(0, y + 0.6, 0.78, 1.62, 'dome', yaws=(-38, 38))
    portal(0, y - 0.14, 1.12, 1.2, 1)
    steps(0, y - 0.44, 1.0, 3)
    flag(-0.5, y - 0.14, 1.2, 0.55)
    flag(0.5, y - 0.14, 1.2, 0.55)
    for s in (-1, 1):
        bush(s * 0.92, y - 0.34, 0.23, seed=3 + s)


def level3():
    y = BACK
    for s in (-1, 1):
        tower(s * 1.08, y + 0.8, 0.36, 1.72, 'cone', 'coral', yaws=(-8 * s,))
        tower(s * 1.72, y - 0.05, 0.46, 1.15, 'dome', 'blue', yaws=(-10 * s,))
    tower(0, y + 0.62, 0.92, 1.55, 'flat', win=0)
    turn([(0, 0), (0.68, 0), (0.68, 0.3), (0, 0.3)], 0.04, mat=M['wall2'], at=(0, y + 0.62, 1.53))
    dome(0, y + 0.62, 1.8, 0.68, ribs=12)
    wall(-1.7, 1.7, y, 0.8)
    portal(0, y - 0.18, 1.26, 1.34, 2)
    steps(0, y - 0.48, 1.12, 3)
    for s in (-1, 1):
        flag(s * 1.08, y + 0.8, 2.5, 0.45)
        bush(s * 1.08, y - 0.4, 0.25, seed=7 + s)


def level4():
    y = BACK
    for s in (-1, 1):  # slim towers behind
        tower(s * 1.12, y + 0.95, 0.35, 2.25, 'cone', 'coral', yaws=(-8 * s,))
        flag(s * 1.12, y + 0.95, 3.02, 0.5)
    turn(
        [(0, 0), (1.0, 0), (0.95, 1.45), (1.06, 1.55), (1.06, 1.65), (0, 1.65)],
        [0, 0.05, 0.05, 0.04, 0.04, 0],
        mat=M['wall'],
        at=(0, y + 0.6, 0),
    )
    turn([(0, 0), (0.82, 0), (0.82, 0.36), (0, 0.36)], 0.04, mat=M['wall2'], at=(0, y + 0.6, 1.63))
    for a in (-56, -28, 0, 28, 56):
        t = math.radians(a)
        window(math.sin(t) * 0.80, y + 0.6 - math.cos(t) * 0.80, 1.69, 0.13, 0.2, a)
    dome(0, y + 0.6, 1.96, 0.80, ribs=14)  # the great dome
    wall(-1.85, 1.85, y - 0.02, 0.85)
    for s in (-1, 1):
        tower(s * 1.9, y - 0.1, 0.5, 1.3, 'dome', 'gold', yaws=(-10 * s,))
        tower(s * 0.82, y - 0.2, 0.17, 1.42, 'dome', 'tile', win=0)
    portal(0, y - 0.2, 1.4, 1.5, 2)
    steps(0, y - 0.5, 1.25, 3)
    for s in (-1, 1):
        bush(s * 1.2, y - 0.42, 0.26, seed=4 + s)


LEVELS = {1: level1, 2: level2, 3: level3, 4: level4}


def picture(what, path, size=768, samples=128):
    """what: 'base', '1' (castle alone with its shadow) or '1+' (castle on the platform)."""
    st.begin(samples)
    materials()
    alone = what not in ('base',) and not what.endswith('+')
    if alone:
        st.catcher(3.0, seg=120)  # only the shadow of the castle, cut at the platform's edge
    else:
        platform()
    if what != 'base':
        LEVELS[int(what.strip('+'))]()
    st.lights(center=(0, 0, 1), radius=3.4)
    st.camera(pitch=PITCH, ortho=True, look=LOOK, scale=WIDTH)
    st.shoot(path, size, post=st.trim_shadow(0.13, 0.8, border=0.001) if alone else None)


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    out = a[0] if a else 'out'
    for w in a[1:] or ('base', '1', '4', '1+', '4+'):
        picture(w, f'{out}/castle-' + (w.replace('+', '-on-base') if w != 'base' else 'base') + '.webp')
