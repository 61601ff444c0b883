"""The hall before a match: a quiet courtyard at night, upright for the lobby, wide for the head of the rooms list.
blender -b -P art/run.py -- app/hall.py [out folder] [lobby | header]"""

import sys

import bpy
from studio import scene as st
from castle import levels as k
from studio.shapes import *
from castle.levels import put, twin, M


def bay(x, w=2.3, h=3.5, y=0.0):
    """One blind arch of the arcade with a lit niche."""
    put(mesh(prism(arch(w * 0.84, h * 0.80, 0.6), 0.16, 0.06).rot(90), 'frame', n=120, mat=M['tile']), x, y - 0.30, 0)
    put(mesh(prism(arch(w * 0.70, h * 0.73, 0.6), 0.14, 0.05).rot(90), 'niche', n=110, mat=M['niche']), x, y - 0.37, 0)


def lantern(x, y, z, s=1.0):
    old = set(bpy.data.objects)
    glass = lathe([(0, 0), (0.16, 0.03), (0.27, 0.26), (0.20, 0.52), (0, 0.56)], [0.02, 0.06, 0.16, 0.08, 0.02]).flute(
        8, 0.08
    )
    mesh(glass, 'glass', n=70, mat=st.toy('#ffc94f', '#ff8a24', emit=0.75, coat=0))
    for r, h in ((0.17, 0.0), (0.20, 0.53)):
        put(mesh(torus(r, 0.045), 'ring', n=50, mat=M['gold']), 0, 0, h)
    mesh(lathe([(0, 0.53), (0.21, 0.53), (0.08, 0.72), (0, 0.80)], 0.04), 'cap', n=50, mat=M['gold'])
    mesh(capsule((0, 0, 0.78), (0, 0, 6), 0.018), 'chain', n=160, mat=M['gold'])
    for o in set(bpy.data.objects) - old:
        put(o, x, y, z, s=s)
    L = bpy.data.lights.new('flame', 'POINT')
    L.energy = 120 * s
    L.color = st.rgb('#ffb060')
    L.shadow_soft_size = 0.4
    o = bpy.data.objects.new('flame', L)
    bpy.context.scene.collection.objects.link(o)
    o.location = (x, min(y + 0.9, -0.75), z + 0.15)


def scene(wide):
    k.materials()
    M.update(
        night=st.toy('#3f74d8', '#2a4fb4', rough=0.6, coat=0.05, glow=0.1),
        niche=st.toy('#2a55b4', '#182c78', rough=0.5),
        floor=st.toy('#3a62c0', '#3a62c0', rough=0.35, coat=0.3, glow=0.1),
        inlay=st.toy('#2fb4cc', '#2fb4cc', rough=0.3, coat=0.5),
        dark=st.toy('#2b4698', '#2b4698', rough=0.4, coat=0.3),
    )
    put(rbox(26, 0.5, 9, 0.05, mat=M['night']), 0, 0, 4.5)
    put(rbox(26, 26, 0.2, 0.02, mat=M['floor']), 0, -12, -0.1)
    for z in (3.75, 4.1):
        put(rbox(26, 0.14, 0.12, 0.04, mat=M['tile']), 0, -0.28, z)
    s = mesh(prism(star(8, 0.16, 0.122), 0.08, 0.02).rot(90), 'star', n=50, mat=M['gold'])
    for i in range(-8, 9):
        put(twin(s), i * 0.62, -0.28, 3.925)
    s.hide_render = True
    if wide:
        for i in (-3, -2, -1, 0, 1, 2, 3):
            bay(i * 2.3)
        for x in (-4.6, -2.3, 2.3, 4.6):
            lantern(x + 1.15 * (1 if x < 0 else -1), -0.9, 2.55, 0.8)
    else:
        put(mesh(prism(arch(3.0, 3.5, 0.6), 0.2, 0.07).rot(90), 'frame', n=150, mat=M['gold']), 0, -0.28, 0)
        put(mesh(prism(arch(2.78, 3.36, 0.6), 0.2, 0.06).rot(90), 'tiles', n=150, mat=M['tile']), 0, -0.32, 0)
        put(mesh(prism(arch(2.3, 3.0, 0.6), 0.2, 0.05).rot(90), 'niche', n=150, mat=M['niche']), 0, -0.38, 0)
        for x in (-2.75, 2.75):
            bay(x, 2.1)
        for x, y, z, q in ((-1.42, -2.2, 3.1, 0.9), (1.42, -2.2, 3.1, 0.9)):
            lantern(x, y, z, q)
        for x in (-1.75, 1.75):
            put(
                mesh(
                    lathe([(0, 0), (0.26, 0), (0.36, 0.3), (0.27, 0.52), (0.33, 0.58), (0, 0.55)], 0.05),
                    'pot',
                    n=70,
                    mat=M['coral'],
                ),
                x,
                -0.95,
                0,
            )
            put(
                mesh(
                    melt(
                        ellipsoid(0.27, 0.27, 0.62).at(0, 0, 1.05), capsule((0, 0, 1.2), (0, 0, 1.75), 0.12, 0.03), 0.25
                    ),
                    'cypress',
                    n=60,
                    mat=st.toy('#3fae78', '#1c6a68', rough=0.55, coat=0.1, glow=0.3),
                ),
                x,
                -0.95,
                0,
            )
    for R, q, m in ((2.3, 0, 'inlay'), (2.14, 0.006, 'floor'), (1.1, 0.012, 'gold'), (0.98, 0.018, 'dark')):
        put(mesh(prism(star(8, R, R * 0.765), 0.03, 0.01), 'star', n=160, mat=M[m]), 0, -3.9, q)


def shade(top, bottom):
    """Darkens both ends, where the app writes, and pulls everything toward night blue."""
    night = np.array([0.055, 0.10, 0.24], np.float32)

    def f(a):
        a = a.copy()
        w = a.shape[1]
        hot = (
            np.clip((a[..., :3].max(2, keepdims=True) - 0.86) / 0.14, 0, 1)
            * a[..., :3]
            * np.array([1, 0.72, 0.4], np.float32)
        )
        a[..., :3] = 1 - (1 - np.clip(a[..., :3], 0, 1)) * (
            1 - np.clip(0.5 * st.blur(hot, w / 70) + 1.1 * st.blur(hot, w / 16), 0, 1)
        )
        v = np.linspace(0, 1, a.shape[0], dtype=np.float32)[:, None, None]
        d = 0.06 + top * np.clip(1 - v / 0.28, 0, 1) ** 1.5 + bottom * np.clip((v - 0.55) / 0.45, 0, 1) ** 1.3
        return np.concatenate([a[..., :3] * (1 - d) + night * d, np.ones_like(a[..., 3:])], 2)

    return f


def picture(name, path):
    wide = name == 'header'
    st.begin(128)
    scene(wide)
    st.lights(center=(0, -2, 2), radius=4.4, key=0.24, rim=0.14, fill=0.66)
    if wide:
        st.camera(pitch=3, yaw=0, lens=60, look=(0, 0, 2.35), scale=9.2)
        st.shoot(path, (1080, 420), post=shade(0.25, 0.5))
    else:
        st.camera(pitch=9, yaw=0, lens=62, look=(0, -1, 1.70), scale=8.0)
        st.shoot(path, (1080, 1920), post=shade(0.35, 0.45))


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    for name in a[1:] or ('lobby', 'header'):
        picture(name, f'{a[0] if a else "out"}/hall-{name}.png')
