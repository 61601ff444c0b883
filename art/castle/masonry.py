"""Building stones of castles: towers, domes, walls, gates, bushes. Call materials() first."""

import bpy, random
from studio import scene as st
from mathutils import Matrix
from studio.shapes import *

M = {}


def materials():
    M.update(
        wall=st.toy('#fbdcab', '#d9955f', glow=0.25, rough=0.48, coat=0.12),
        wall2=st.toy('#f1bf86', '#c67f50', glow=0.25, rough=0.48, coat=0.12),
        tile=st.toy('#16bfc9', '#0a62a6', rough=0.24, coat=0.7, glow=0.30),
        blue=st.toy('#2f7fd0', '#1c4a9a', rough=0.26, coat=0.7, glow=0.3),
        gold=st.gold(),
        coral=st.toy('#ff6a5a', '#cf3350', rough=0.4),
        wood=st.toy('#a8663f', '#6b3a38', rough=0.5),
        deep=st.toy('#1f4c8f', '#16305f', rough=0.4),
        glow=st.toy('#ffd66b', '#ff9a3c', emit=0.9),
        stone=st.toy('#e9cda9', '#b98a70', paint=True, rough=0.55, coat=0.08, glow=0.18),
        leaf=st.toy('#7ed04f', '#2f9a52', rough=0.5, coat=0.15, glow=0.35),
        pave=st.toy('#f0cd9c', '#f0cd9c', rough=0.55, coat=0.08, glow=0.10),
        rock=st.toy('#b9b4c8', '#837b9e', rough=0.5, coat=0.1),
    )


def put(o, x=0, y=0, z=0, rz=0, s=1):
    o.matrix_world = (
        Matrix.Translation((x, y, z)) @ Matrix.Rotation(math.radians(rz), 4, 'Z') @ Matrix.Scale(s, 4) @ o.matrix_world
    )
    return o


def twin(o, m=None):
    """Another object with the same mesh: free of cost."""
    q = bpy.data.objects.new(o.name, o.data)
    bpy.context.scene.collection.objects.link(q)
    return q


def bricks(x, y, z, r, spots, w=0.17):
    """A few raised stones on a round wall: (angle, height) each."""
    o = None
    for a, h in spots:
        o = rbox(w, 0.07, w * 0.5, 0.03, mat=M['wall2']) if o is None else twin(o)
        t = math.radians(a)
        o.matrix_world = Matrix.Translation((x + math.sin(t) * r, y - math.cos(t) * r, z + h)) @ Matrix.Rotation(
            t, 4, 'Z'
        )


# ---------------------------------------------------------------- parts
def dome(x, y, z, R, mat='tile', ribs=10, spike=1.0):
    """Bulbous ribbed dome with a gold finial, standing on a collar."""
    turn([(0, 0), (R * 1.0, 0), (R * 1.0, R * 0.18), (0, R * 0.18)], R * 0.07, mat=M['gold'], at=(x, y, z))
    z += R * 0.14
    d = lathe(
        [(0, 0), (R * 0.84, 0), (R * 1.06, R * 0.45), (R * 0.84, R * 0.98), (R * 0.3, R * 1.36), (0, R * 1.6)],
        [0, 0, R * 0.4, R * 0.4, R * 0.3, R * 0.04],
    )
    put(mesh(d.flute(ribs, 0.10) if ribs else d, 'dome', n=110, mat=M[mat]), x, y, z)
    z += R * 1.5
    k = R * 0.2 * spike
    turn([(0, 0), (k * 0.32, 0), (k * 0.28, k * 2.6), (0, k * 3.3)], k * 0.2, mat=M['gold'], at=(x, y, z - k * 0.4))
    for r, h in ((0.62, 0.35), (0.42, 1.25)):
        put(mesh(sphere(k * r), 'ball', n=24, mat=M['gold']), x, y, z + k * h)


def merlons(x, y, z, R, n, w=0.25, h=0.33):
    m = prism(arch(w, h, 1.1, 6), 0.15, 0.03).rot(90, 0, 90).at(R, 0, 0).ring(n, math.pi / 2 + math.pi / n)
    put(mesh(m, 'merlons', n=170, mat=M['wall']), x, y, z)


def window(x, y, z, w=0.2, h=0.36, yaw=0, mat='glow'):
    """Niche of a round wall at its outer face: blue frame, lit pane. yaw 0 looks at the camera."""
    a = mesh(prism(arch(w * 1.5, h * 1.25), 0.1, 0.03).rot(90), 'frame', n=70, mat=M['blue'])
    b = mesh(prism(arch(w, h), 0.1, 0.02).rot(90).at(0, -0.035, 0.035), 'pane', n=60, mat=M[mat])
    for o in (a, b):
        put(o, 0, 0, 0, yaw)
        put(o, x, y, z)


def tower(x, y, r, h, top='dome', mat='tile', win=1, yaws=(0,), z=0):
    """Round tower: flared foot, tile band, then a dome or merlons."""
    turn(
        [(0, 0), (r * 1.22, 0), (r * 1.03, h * 0.22), (r * 0.95, h - 0.28), (r * 1.16, h - 0.1), (r * 1.16, h), (0, h)],
        [0, 0.06, 0.2, 0.1, 0.06, 0.05, 0],
        mat=M['wall'],
        at=(x, y, z),
    )
    turn([(0, 0), (r * 1.01, 0), (r * 1.01, 0.11), (0, 0.11)], 0.03, mat=M['tile'], at=(x, y, z + h - 0.46))
    if top == 'dome':
        dome(x, y, z + h - 0.02, r * 0.98, mat)
    elif top == 'cone':
        turn(
            [(0, 0), (r * 1.32, 0), (r * 1.25, 0.12), (r * 0.5, r * 1.5), (0, r * 2.3)],
            [0, 0.05, 0.08, 0.3, 0.05],
            mat=M[mat],
            at=(x, y, z + h - 0.02),
        )
        put(mesh(sphere(0.075), 'ball', n=24, mat=M['gold']), x, y, z + h + r * 2.3)
    elif top == 'merlons':
        n = max(6, round(r * 2 * math.pi / 0.36))
        merlons(x, y, z + h - 0.03, r * 1.06, n)
    if r > 0.3:
        bricks(
            x,
            y,
            z,
            r * 0.96,
            [(-42, h * 0.62), (-26, h * 0.62 - 0.13), (40, h * 0.30), (24, h * 0.30 + 0.13), (52, h * 0.66)],
        )
    for a in yaws if win else ():
        s = math.radians(a)
        window(x + math.sin(s) * r * 0.93, y - math.cos(s) * r * 0.93, z + h * 0.42, yaw=a)


def wall(x0, x1, y, h, t=0.34, teeth=True):
    w = x1 - x0
    put(rbox(w, t, h, 0.06, mat=M['wall2']), (x0 + x1) / 2, y, h / 2)
    put(rbox(w, t + 0.07, 0.1, 0.03, mat=M['tile']), (x0 + x1) / 2, y, h - 0.14)
    if teeth:
        n = max(2, round(w / 0.34))
        o = mesh(prism(arch(0.25, 0.33, 1.1, 6), 0.17, 0.03).rot(90), 'm', n=34, mat=M['wall'])
        for i in range(n):
            put(o if i == 0 else twin(o), x0 + (i + 0.5) * w / n, y - 0.06, h - 0.03) if i else None
        put(o, x0 + 0.5 * w / n, y - 0.06, h - 0.03)


def portal(x, y, w, h, rich=2, z=0.2):
    """Gate block with a pointed arch, the face of the castle. rich 0..2 adds tiles and stars."""
    put(rbox(w, 0.62, h, 0.09, mat=M['wall']), x, y, h / 2)
    f = y - 0.31
    a = w * 0.66
    ah = (h - z) * 0.80
    if rich:
        put(
            mesh(
                prism(
                    [(-w * 0.43, 0), (w * 0.43, 0), (w * 0.43, h * 0.93 - z), (-w * 0.43, h * 0.93 - z)], 0.09, 0.035
                ).rot(90),
                'panel',
                n=110,
                mat=M['blue' if rich > 1 else 'wall2'],
            ),
            x,
            f - 0.01,
            z,
        )
    put(
        mesh(
            prism(arch(a * 1.2, ah * 1.09), 0.13, 0.045).rot(90),
            'archframe',
            n=110,
            mat=M['gold' if rich > 1 else 'tile'],
        ),
        x,
        f - 0.03,
        z,
    )
    put(mesh(prism(arch(a, ah), 0.15, 0.03).rot(90), 'hole', n=100, mat=M['deep']), x, f - 0.035, z)
    door = prism(arch(a * 0.8, ah * 0.80), 0.1, 0.03)
    put(mesh(door.rot(90), 'door', n=90, mat=M['wood']), x, f - 0.085, z)
    put(rbox(0.035, 0.06, ah * 0.7, 0.012, mat=M['deep']), x, f - 0.125, z + ah * 0.36)
    for s in (1, -1):
        put(mesh(sphere(0.038), 'knob', n=20, mat=M['gold']), x + s * 0.075, f - 0.15, z + ah * 0.34)
    if rich > 1:
        for s in (1, -1):
            put(
                mesh(prism(star(8, w * 0.085, w * 0.062), 0.06, 0.014).rot(90), 'star', n=50, mat=M['gold']),
                x + s * w * 0.315,
                f - 0.065,
                h * 0.84,
            )
    put(rbox(w * 1.1, 0.72, 0.13, 0.05, mat=M['tile' if rich else 'wall2']), x, y, h)


def flag(x, y, z, h=0.55, mat='coral', s=1):
    put(mesh(capsule((0, 0, 0), (0, 0, h), 0.022), 'pole', n=50, mat=M['gold']), x, y, z)
    c = prism([(0, -0.14), (0, 0.14), (0.42, 0.10), (0.33, 0), (0.42, -0.10)], 0.045, 0.018).rot(90)
    w = S(
        lambda p: (
            c(p - np.stack([0 * p[:, 0], 0.045 * np.sin(p[:, 0] * 11), -0.05 * np.abs(p[:, 0])], 1).astype(np.float32))
            * 0.8
        )
    )
    put(mesh(w, 'flag', n=90, mat=M[mat]), x + 0.01, y, z + h - 0.15, s=s)


def bush(x, y, r, z=0, seed=1):
    R = random.Random(seed)
    f = melt(
        *[
            sphere(r * R.uniform(0.5, 0.75)).at(
                R.uniform(-0.6, 0.6) * r, R.uniform(-0.35, 0.35) * r, r * R.uniform(0.3, 0.62)
            )
            for _ in range(9)
        ],
        r * 0.10,
    )
    put(mesh(f, 'bush', n=60, mat=M['leaf']), x, y, z)
