"""Shaneh, the hoopoe chick: the friendly face of the app, half figure, in moods.
blender -b -P art/run.py -- app/mascot.py [out folder] [mood ...]"""

import sys

import bpy
from studio import scene as st
from studio.shapes import *
from mathutils import Euler, Matrix
from app.mascot_moods import ARMS, MOODS

A = np.array
C = {
    k: A(st.rgb(v), np.float32)
    for k, v in dict(body='#ff971f', belly='#fff1d2', blush='#ff6f61', navy='#27478f', white='#fff6ea').items()
}


def lerp(a, b, t):
    return a + (b - a) * np.clip(t, 0, 1)[:, None]


def step(x, a, b):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def place(obs, m):
    for o in obs:
        o.matrix_world = m @ o.matrix_world


def feather(n, L, w, mat):
    """One crest feather growing up from the origin, dark tip with a pale band."""
    f = melt(ellipsoid(w, w * 0.55, L * 0.52).at(0, 0, L * 0.52), sphere(w * 0.5).at(0, 0, 0.05), 0.05)

    def paint(p):
        t = p[:, 2] / L + 0.35 * (p[:, 0] / w) ** 2 * 0.25
        c = lerp(np.tile(C['body'], (len(p), 1)), C['white'], step(t, 0.60, 0.625))
        return lerp(c, C['navy'], step(t, 0.70, 0.725))

    return mesh(f, n, n=110, mat=mat, paint=paint)


def wing(mat, pose, s):
    """Arm-like wing with three finger feathers."""
    sh, el, wr, d, spread = ARMS[pose]
    sh, el, wr, d = (A([v[0] * s, v[1], v[2]], np.float32) for v in (sh, el, wr, d))
    d /= np.linalg.norm(d)
    side = np.cross(d, A([0, 1, 0]))
    side /= np.linalg.norm(side)
    f = [tube([sh, el, wr], [0.13, 0.125, 0.135], 0.1)]
    for a in (-spread, 0, spread):
        a = math.radians(a)
        v = d * math.cos(a) + side * math.sin(a)
        f.append(
            capsule(
                wr + v * 0.04,
                wr + v * ((0.15 if a else 0.42) if pose == 'point' else 0.29 if a else 0.33),
                0.098,
                0.066,
            )
        )
    f = melt(*f, 0.045)

    def paint(p):
        t = (p - wr) @ d
        c = lerp(np.tile(C['body'], (len(p), 1)), C['navy'], step(t, -0.13, -0.12))
        return lerp(lerp(c, C['white'], step(t, -0.055, -0.045)), C['navy'], step(t, 0.025, 0.035))

    return mesh(f, 'wing', n=150, mat=mat, paint=paint)


def build(mood, legs=False):
    M = MOODS[mood]
    skin = st.toy('#ffb060', paint=True, rough=0.42, coat=0.22, glow=0.07)
    beakm = st.toy('#ffb829', '#f47f1c', rough=0.3, coat=0.6, glow=0.3)
    line = st.toy('#2c3f80')
    ink = st.toy('#1d1738', paint=True, rough=0.15, coat=1, glow=0.1)
    shine = st.light('#ffffff', 1.2)
    scarf = st.toy('#17c3cf', '#0f86b4', rough=0.4, glow=0.35)
    gold = st.gold()
    red = st.toy('#f4525a', '#b92d4c')
    # --- body (cut straight at z=0)
    b = melt(ellipsoid(0.52, 0.45, 0.62).at(0, 0, 0.18), sphere(0.36).at(0, 0, 0.62), 0.2)

    def pb(p):
        d = np.hypot(p[:, 0] / 0.36, (p[:, 2] - 0.12) / 0.55)
        k = step(-p[:, 1], 0.0, 0.12) * (1 - step(d, 0.86, 1.0))
        return lerp(np.tile(C['body'], (len(p), 1)), C['belly'], k)

    mesh(b if legs else b & plane((0, 0, -1), 0), 'body', n=130, mat=skin, paint=pb)
    if legs:
        stand(skin, beakm)
    # --- scarf with star clasp
    sc_ = S(lambda p: torus(0.36, 0.115)(p * A([1, 1.06, 0.92], np.float32)) * 0.92).rot(8).at(0, -0.015, 0.66)
    mesh(sc_, 'scarf', n=130, mat=scarf)
    mesh(prism(star(8, 0.135, 0.1), 0.07, 0.02).rot(78).at(0, -0.485, 0.585), 'clasp', n=70, mat=gold)
    # --- head, built round its own centre, then tilted
    old = set(bpy.data.objects)
    h = melt(ellipsoid(0.62, 0.55, 0.53), sphere(0.3).at(0.3, -0.12, -0.17).mirror(0), 0.22)

    def ph(p):
        x, z = np.abs(p[:, 0]), p[:, 2]
        front = step(-p[:, 1], 0.05, 0.2)
        d = np.minimum(np.hypot((x - 0.22) / 0.245, (z - 0.01) / 0.30), np.hypot(x / 0.30, (z + 0.2) / 0.24))
        c = lerp(np.tile(C['body'], (len(p), 1)), C['belly'], front * (1 - step(d, 0.93, 1.03)))
        return lerp(
            c, C['blush'], 0.62 * front * (1 - step(np.hypot((x - 0.42) / 0.13, (z + 0.15) / 0.085), 0.25, 1.15))
        )

    mesh(h, 'head', n=170, mat=skin, paint=ph)
    e = M['eye']
    lx, lz = M['look']
    for s in (1, -1):
        if e == 'happy':  # closed, smiling eyes
            o = mesh(
                tube([(0.105 * math.sin(a), 0, 0.10 * math.cos(a)) for a in np.linspace(-1.35, 1.35, 12)], 0.028),
                'eye',
                n=60,
                mat=line,
            )
            o.matrix_world = (
                Matrix.Translation((0.235 * s, -0.515, 0.0)) @ Euler((-0.05, 0, 0.38 * s)).to_matrix().to_4x4()
            )
        else:
            eye = mesh(
                ellipsoid(0.108 * e, 0.05, 0.145 * e),
                'eye',
                n=60,
                mat=ink,
                paint=lambda p: lerp(
                    np.tile(A(st.rgb('#1b1436')), (len(p), 1)), A(st.rgb('#5a3cb4')), step(-p[:, 2], 0.02, 0.15)
                ),
            )
        if e != 'happy':
            eye.matrix_world = (
                Matrix.Translation((0.225 * s, -0.50, 0.045)) @ Euler((-0.08, 0, 0.38 * s)).to_matrix().to_4x4()
            )
        for r, x, z in ((0.036, -0.035, 0.055), (0.016, 0.035, -0.05)) if e != 'happy' else ():
            o = mesh(ellipsoid(r, r * 0.5, r * 1.1), 'shine', n=24, mat=shine)
            o.matrix_world = Matrix.Translation((0.225 * s + x + lx, -0.553 + (x * s) * 0.3, 0.045 + z + lz))
        bh, bt = M['brow']
        o = mesh(tube([(x, 0, -4.2 * x * x) for x in np.linspace(-0.085, 0.085, 9)], 0.025), 'brow', n=60, mat=line)
        o.matrix_world = (
            Matrix.Translation((0.235 * s, -0.475, 0.25 + bh))
            @ Euler((-0.35, math.radians(bt * s), 0.36 * s)).to_matrix().to_4x4()
        )
    # beak: short, broad, slightly hooked; the lower half drops open on a coral mouth
    o, sm = M['mouth'], M['smile']
    mesh(
        tube([(0, -0.43, -0.05), (0, -0.62, -0.07), (0, -0.76, -0.13)], [0.105, 0.08, 0.03], 0.08).stretch(1.5, 1, 1),
        'beak',
        n=90,
        mat=beakm,
    )
    jaw = tube(
        [(0, -0.40, -0.12 - 0.03 * o), (0, -0.55, -0.13 - 0.12 * o), (0, -0.645, -0.135 - 0.115 * o)],
        [0.1, 0.08, 0.035],
        0.06,
    ).stretch(1.4, 1, 1)
    if o > 0.5:
        jaw = carve(jaw, ellipsoid(0.12, 0.2, 0.06).rot(20).at(0, -0.55, -0.15), 0.03)
        mesh(ellipsoid(0.135, 0.12, 0.08).rot(22).at(0, -0.50, -0.155), 'mouth', n=50, mat=st.toy('#8e2344', rough=0.5))
        mesh(ellipsoid(0.085, 0.11, 0.04).rot(26).at(0, -0.55, -0.195), 'tongue', n=50, mat=red)
    mesh(jaw, 'jaw', n=80, mat=beakm)
    for s in (1, -1) if o < 0.5 else ():
        mesh(
            tube(
                [
                    (0.14 * s, -0.525, -0.10),
                    (0.19 * s, -0.52, -0.10 + 0.015 * sm),
                    (0.23 * s, -0.505, -0.09 + 0.055 * sm),
                ],
                0.014,
            ),
            'smile',
            n=60,
            mat=line,
        )
    if M.get('drop'):
        mesh(
            melt(sphere(0.055), capsule((0, 0, 0.02), (0, 0, 0.12), 0.04, 0.008), 0.03).at(0.43, -0.40, 0.27),
            'drop',
            n=50,
            mat=st.gem(),
        )
    # crest fan
    sp, lean, size = M['crest']
    for i, L in ((-2, 0.40), (-1, 0.50), (0, 0.55), (1, 0.50), (2, 0.40)):
        f = feather('crest', L * size, 0.125, skin)
        f.matrix_world = (
            Matrix.Translation((i * 0.075, 0.02 + 0.03 * abs(i), 0.42 - 0.035 * abs(i)))
            @ Euler((math.radians(-lean), 0, 0)).to_matrix().to_4x4()
            @ Euler((0, math.radians(sp * i), 0)).to_matrix().to_4x4()
        )
    head = set(bpy.data.objects) - old
    place(head, Matrix.Translation((0, -0.02, 1.17)) @ Euler((0, math.radians(M['tilt']), 0)).to_matrix().to_4x4())
    for side, s in (('left', 1), ('right', -1)):
        wing(skin, M[side], s)
    if M.get('prop') == 'megaphone':
        megaphone(scarf, gold)
    if M.get('prop') == 'medal':
        medal(gold, red)


def stand(skin, foot):
    """Short legs, three-toed feet and the tail, for the figure seen whole."""
    for s in (1, -1):
        mesh(
            capsule((0.23 * s, 0, -0.28), (0.25 * s, 0, -0.62), 0.17, 0.13),
            'leg',
            n=60,
            mat=skin,
            paint=lambda p: lerp(np.tile(C['body'], (len(p), 1)), C['white'], step(-p[:, 2], 0.52, 0.54)),
        )
        toes = [
            capsule((0.25 * s, 0, -0.78), (0.25 * s + a, -0.34 + abs(a) * 0.3, -0.80), 0.12, 0.095)
            for a in (-0.17, 0, 0.17)
        ]
        mesh(melt(sphere(0.14).at(0.25 * s, 0.02, -0.74), *toes, 0.05), 'foot', n=90, mat=foot)
    mesh(
        tube([(0, 0.3, -0.1), (-0.2, 0.62, -0.32), (-0.34, 0.8, -0.46)], [0.16, 0.17, 0.12], 0.05),
        'tail',
        n=80,
        mat=skin,
        paint=lambda p: lerp(
            np.tile(C['navy'], (len(p), 1)), C['white'], step(p[:, 1], 0.62, 0.64) * (1 - step(p[:, 1], 0.72, 0.74))
        ),
    )


def megaphone(shell, trim):
    """A horn at the beak, calling to the left of the picture."""
    old = set(bpy.data.objects)
    mesh(
        lathe([(0, 0), (0.09, 0), (0.13, 0.16), (0.31, 0.55), (0.27, 0.57), (0.1, 0.2), (0, 0.2)], 0.025),
        'horn',
        n=110,
        mat=shell,
    )
    mesh(torus(0.30, 0.042).at(0, 0, 0.555), 'rim', n=90, mat=trim)
    mesh(torus(0.105, 0.04).at(0, 0, 0.02), 'lip', n=60, mat=trim)
    place(
        set(bpy.data.objects) - old,
        Matrix.Translation((-0.30, -0.86, 1.0)) @ Euler((math.radians(22), math.radians(-66), 0)).to_matrix().to_4x4(),
    )


def medal(trim, ribbon):
    """A star on a ribbon, worn on the chest."""
    for s in (1, -1):
        mesh(capsule((0.11 * s, -0.44, 0.56), (0, -0.50, 0.30), 0.05).stretch(1, 1, 1), 'ribbon', n=60, mat=ribbon)
    mesh(prism(star(8, 0.19, 0.145), 0.08, 0.025).rot(84).at(0, -0.53, 0.2), 'medal', n=90, mat=trim)


def shoot(mood, path, size=480):
    st.begin(128)
    build(mood)
    st.lights(yaw=0, center=(0, 0, 1), radius=1.15)
    st.camera(pitch=4, yaw=-14, lens=95, look=(-0.02, 0, 1.12), scale=2.2)
    st.shoot(path, size)


def guide(mood, path):
    """The whole figure, tall, for the tutorials."""
    st.begin(128)
    build(mood, legs=True)
    st.lights(yaw=0, center=(0, 0, 0.7), radius=1.5)
    st.camera(pitch=4, yaw=-14, lens=95, look=(0.03, 0, 0.68), scale=3.45)
    st.shoot(path, (600, 900))


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    out = a[0] if a else 'out'
    for m in a[1:] or [*MOODS, 'guide-pointing', 'guide-inviting']:
        if m.startswith('guide-'):
            guide(m[6:], f'{out}/{m}.png')
        else:
            shoot(m, f'{out}/mascot-{m}.png')
