"""Home background: a clay landscape seen at the castle's angle, with the stone platform in the middle.
blender -b -P art/run.py -- castle/landscape.py [out folder]"""

import sys, random

from castle import levels as k
from studio import scene as st
from studio.shapes import *
from castle.village import bridge, houses
from castle.levels import put, twin, M

SIZE, SHARE = 1600, 0.36  # the castle frame covers this share of the picture's width
SCALE = k.WIDTH / SHARE
A = lambda h: np.array(st.rgb(h), np.float32)
RIVER = [
    (-13, 10.5),
    (-7, 9.2),
    (-2, 8.0),
    (2.5, 7.4),
    (5.2, 5.0),
    (5.4, 1.5),
    (4.9, -2.5),
    (6.1, -6.5),
    (6.0, -10.5),
    (8.5, -15),
    (9, -22),
]
PATHS = [
    [(0, -2.8), (-0.3, -4.8), (-1.6, -7.2), (-1.9, -10), (-0.6, -13.5), (-0.4, -22)],
    [(2.8, -0.4), (4.2, -0.5), (6.6, -0.4), (9.5, 1.2), (13, 1.5)],
    [(-2.8, 0.4), (-4.4, 0.2), (-6.4, 1.2), (-9.5, 0.8), (-13, 2)],
]


def curve(pts, n=14):
    p = np.array([pts[0]] + pts + [pts[-1]], float)
    o = []
    for i in range(1, len(p) - 2):
        for t in np.arange(n) / n:
            o.append(
                0.5
                * (
                    2 * p[i]
                    + (p[i + 1] - p[i - 1]) * t
                    + (2 * p[i - 1] - 5 * p[i] + 4 * p[i + 1] - p[i + 2]) * t * t
                    + (3 * p[i] - p[i - 1] - 3 * p[i + 1] + p[i + 2]) * t**3
                )
            )
    return np.array(o + [p[-1]])


def dist(x, y, line):
    d = np.full(x.shape, 1e9)
    for a, b in zip(line[:-1], line[1:]):
        e = b - a
        t = np.clip(((x - a[0]) * e[0] + (y - a[1]) * e[1]) / (e @ e), 0, 1)
        d = np.minimum(d, (x - a[0] - t * e[0]) ** 2 + (y - a[1] - t * e[1]) ** 2)
    return np.sqrt(d)


def step(x, a, b):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def noise(x, y, f, seed=0):
    """Smooth noise, about 0..1; two turned layers, so that no grid shows."""

    def one(x, y, r):
        i, j = np.floor(x).astype(int), np.floor(y).astype(int)
        u, v = x - i, y - j
        u, v = u * u * (3 - 2 * u), v * v * (3 - 2 * v)
        g = lambda a, b: r[a % 64, b % 64]
        return (g(i, j) * (1 - u) + g(i + 1, j) * u) * (1 - v) + (g(i, j + 1) * (1 - u) + g(i + 1, j + 1) * u) * v

    R = np.random.RandomState(seed)
    x, y = x * f, y * f
    n = one(x * 0.8 + y * 0.6 + 31.7, y * 0.8 - x * 0.6 + 17.3, R.rand(64, 64)) + one(
        x * 0.5 - y * 0.87 + 11.2, y * 0.5 + x * 0.87 + 43.9, R.rand(64, 64)
    )
    return np.clip((n / 2 - 0.5) * 1.3 + 0.5, 0, 1)


LOW = -0.46  # ground level: the platform's top is 0
# plateaus: x, y, radius x, radius y, height
MESAS = [
    (-8.6, 6.6, 2.9, 2.7, 0.75),
    (-9.6, 7.6, 1.7, 1.5, 1.35),
    (9.2, 6.6, 2.6, 3.4, 0.7),
    (10.2, 8, 1.6, 1.9, 1.3),
    (-10.4, -5.4, 2.6, 3.4, 0.6),
    (10.8, -6.6, 2.2, 4, 0.6),
    (-4.6, 15.5, 5, 2.6, 0.7),
    (6.2, 16.5, 5, 2.8, 0.8),
    (-9.8, -14.5, 4, 3, 0.6),
]
R_, P_ = curve(RIVER), [curve(p) for p in PATHS]


def ground(x, y):
    river, path, hub = dist(x, y, R_), np.min([dist(x, y, p) for p in P_], 0), np.hypot(x, y)
    wob = (noise(x, y, 0.9, 3) - 0.5) * 0.35
    h = noise(x, y, 0.22, 1) * 0.45 * step(hub, 4, 7)
    cliff = np.zeros_like(x)
    top = np.zeros_like(x)
    for u, v, a, b, z in MESAS:
        d = (1 - np.hypot((x - u) / a, (y - v) / b)) * min(a, b) + (noise(x, y, 0.55, 8) - 0.5) * 1.1
        e = step(d, 0, 0.2)
        h = np.maximum(h, z * e + h * (1 - e))
        cliff = np.maximum(cliff, step(d, -0.03, 0.03) * (1 - step(d, 0.13, 0.19)))
        top = np.maximum(top, e)
    bank = step(river + wob * 0.5, 0.62, 0.90)
    h = h * step(river, 0.8, 1.5) * bank - (1 - bank) * 0.5
    pth = 1 - step(path + wob * 0.4, 0.36, 0.44)
    h = h - 0.06 * pth * bank
    g = A('#5fae55') + (A('#86c45c') - A('#5fae55')) * step(noise(x, y, 0.42, 5), 0.38, 0.72)[:, None]
    g = g + (A('#3f9a66') - g) * (0.5 * step(noise(x, y, 0.25, 6), 0.55, 0.85))[:, None]
    g = g + (A('#a0cf66') - g) * (0.55 * top)[:, None]
    mix = lambda c, k, t: c + (A(k) - c) * t[:, None]
    c = mix(g, '#d9a06c', cliff)
    c = mix(c, '#f3d39c', step(river + wob * 0.5, 1.14, 1.04))
    c = mix(c, '#efc88c', pth)
    c = mix(c, '#efc88c', step(hub + wob * 0.4, 3.62, 3.52))
    return h + LOW, c


def water(x, y):
    r = dist(x, y, R_) + (noise(x, y, 0.9, 3) - 0.5) * 0.175
    n = noise(x, y * 1.6, 1.5, 11)
    c = A('#1796cc') + (A('#22c3dc') - A('#1796cc')) * step(r, 0.05, 0.5)[:, None]
    c = (
        c
        + (A('#e9fffa') - c)
        * np.maximum(step(r, 0.60, 0.64), 0.5 * step(np.abs(n - 0.5), 0.022, 0.008) * (r < 0.5))[:, None]
    )
    return np.full(x.shape, LOW - 0.16), c


def scene():
    rnd = random.Random(7)
    k.materials()
    k.platform()
    grass = st.toy('#90d858', paint=True, rough=0.6, coat=0.05, glow=0.12)
    land(ground, -9.4, 9.4, -18, 19, 0.03, grass)
    land(water, -9.4, 9.4, -18, 19, 0.022, st.toy('#6fe0ea', paint=True, rough=0.12, coat=0.8, glow=0.12), 'water')
    for ang, y in ((0, -2.98), (90, -2.98), (-90, -2.98)):  # stairs where the paths arrive
        for i in range(3):
            put(
                put(
                    rbox(1.15 + 0.12 * i, 0.3, 0.5, 0.05, mat=M['wall' if i % 2 else 'wall2']),
                    0,
                    y - 0.1 - 0.2 * i,
                    -0.36 - 0.13 * i,
                ),
                rz=ang,
            )
    H = lambda x, y: float(ground(np.array([x]), np.array([y]))[0][0])
    # plants: one mesh each, scattered as twins
    cy = lambda c, d: mesh(
        melt(ellipsoid(0.27, 0.27, 0.72).at(0, 0, 0.86), capsule((0, 0, 1.2), (0, 0, 1.75), 0.14, 0.03), 0.3),
        'cypress',
        n=60,
        mat=st.toy(c, d, rough=0.55, coat=0.1, glow=0.35),
    )
    tr = lambda c, d, s: mesh(
        melt(
            sphere(0.42).at(0, 0, 0.78),
            sphere(0.3).at(0.28, 0.05, 0.62),
            sphere(0.3).at(-0.27, 0.0, 0.66),
            sphere(0.26).at(0.02, -0.2, 0.55),
            0.1,
        ),
        'tree',
        n=60,
        mat=st.toy(c, d, rough=0.55, coat=0.1, glow=0.35),
    )
    trunk = mesh(cyl(0.075, 0.5, 0.02), 'trunk', n=30, mat=M['wood'])
    kinds = dict(
        cypress=cy('#3fae5c', '#1c7358'),
        cypress2=cy('#58bf52', '#2a8a52'),
        tree=tr('#8fdc4e', '#3aa352', 0),
        tree2=tr('#ffb84a', '#e8703c', 0),
        tree3=tr('#ff9fb4', '#e0567f', 0),
    )
    rock = mesh(
        melt(box(0.5, 0.4, 0.36, 0.12).rot(8, 5, 20), box(0.3, 0.3, 0.25, 0.09).at(0.28, -0.1, -0.03), 0.08),
        'rock',
        n=50,
        mat=M['rock'],
    )
    flo = [
        mesh(
            melt(
                *[sphere(0.045).at(0.055 * math.cos(i * 1.2566), 0.055 * math.sin(i * 1.2566), 0.05) for i in range(5)],
                0.02,
            ),
            'flower',
            n=30,
            mat=st.toy(c, c, glow=0.2),
        )
        for c in ('#ffffff', '#ff7d8c', '#ffd24a')
    ]
    for o in [*kinds.values(), trunk, rock, *flo]:
        o.location = (0, 0, -50)

    def plant(kind, x, y, s):
        z = H(x, y)
        twin(kinds[kind]).matrix_world = (
            k.Matrix.Translation((x, y, z)) @ k.Matrix.Rotation(rnd.random() * 6.28, 4, 'Z') @ k.Matrix.Scale(s, 4)
        )
        if kind.startswith('tree'):
            twin(trunk).matrix_world = k.Matrix.Translation((x, y, z)) @ k.Matrix.Scale(s, 4)

    done = []

    def free(x, y, gap):
        a, b = np.array([x]), np.array([y])
        return (
            np.hypot(x, y) > 4.0
            and dist(a, b, R_)[0] > 1.25
            and min(dist(a, b, p)[0] for p in P_) > 0.75
            and all(math.hypot(x - u, y - v) > gap + g for u, v, g in done)
        )

    def grove(cx, cy_, r, n, names, s=(0.8, 1.15)):
        for _ in range(n * 12):
            x, y = cx + rnd.gauss(0, r), cy_ + rnd.gauss(0, r * 1.3)
            if n and free(x, y, 0.33):
                done.append((x, y, 0.33))
                plant(rnd.choice(names), x, y, rnd.uniform(*s))
                n -= 1

    houses(done, H)
    grove(-5.6, 4.6, 0.9, 9, ['cypress', 'cypress2', 'cypress'])
    grove(-7.6, -3.6, 1.2, 11, ['tree', 'tree', 'tree2', 'tree3'])
    grove(7.6, 5.4, 0.9, 8, ['cypress', 'tree'])
    grove(-4.1, -4.6, 0.5, 4, ['tree', 'tree3'])
    grove(3.9, -6.6, 0.45, 4, ['cypress', 'cypress2'])
    grove(8.3, -4, 0.8, 7, ['tree', 'tree2', 'cypress'])
    grove(-8, 12.5, 1.6, 8, ['cypress', 'cypress2'])
    grove(7, 13, 1.8, 8, ['cypress', 'tree'])
    grove(-7, -12, 1.6, 8, ['tree', 'cypress'])
    grove(3, 10.4, 0.6, 4, ['cypress2', 'tree'])
    for _ in range(24):
        x, y = rnd.uniform(-9, 9), rnd.uniform(-14, 14)
        if free(x, y, 0.3):
            done.append((x, y, 0.3))
            o = twin(rock)
            o.matrix_world = (
                k.Matrix.Translation((x, y, H(x, y) + 0.08))
                @ k.Matrix.Rotation(rnd.random() * 6, 4, 'Z')
                @ k.Matrix.Scale(rnd.uniform(0.5, 1), 4)
            )
    for _ in range(60):
        cx, cy2, f = rnd.uniform(-9, 9), rnd.uniform(-12, 13), rnd.choice(flo)
        for _ in range(5):
            x, y = cx + rnd.gauss(0, 0.3), cy2 + rnd.gauss(0, 0.35)
            if free(x, y, 0.05):
                twin(f).matrix_world = k.Matrix.Translation((x, y, H(x, y))) @ k.Matrix.Scale(rnd.uniform(0.8, 1.3), 4)
    bridge(5.25, -0.45, LOW)


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    out = a[0] if a else 'out'
    size = int(a[1]) if len(a) > 1 else SIZE
    st.begin(96)
    scene()
    st.lights(center=(0, 0, 0), radius=11, key=1.05, fill=0.85, rim=0.35, soft=0.35)
    st.camera(pitch=k.PITCH, ortho=True, look=(-0.0025 * SCALE, 0, k.LOOK[2]), scale=SCALE)
    st.shoot(f'{out}/home-background.webp', size, quality=92)
