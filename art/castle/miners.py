"""The collectors beside the castle: wells that fill with light, carts that fill with gems.
blender -b -P art/run.py -- castle/miners.py [out folder] [xp-miner-1-empty | gem-miner-2 ...]"""

import sys

import bpy
from studio import scene as st
from studio.shapes import *
from castle.levels import put, twin
from studio.plain_parts import CYAN, VIOLET, brilliant
from mathutils import Matrix, Euler

STAGES = ('empty', 'half', 'full')


def star_coin(mat, r=0.2):
    return mesh(prism(star(5, r, r * 0.56), r * 0.5, r * 0.16).rot(90), 'star', n=60, mat=mat)


def well(level, stage):
    """A round well of blue glazed blocks; the second one has a ribbed dome on four posts."""
    wall, rim, gold = (
        st.toy('#3f8fe0', '#1d4fa6', rough=0.26, coat=0.7, glow=0.3),
        st.toy('#f3e3cd', '#c9a58e', rough=0.45, glow=0.2),
        st.gold(),
    )
    R, H = (0.86, 0.86) if level == 1 else (1.0, 0.92)
    n = 10
    for row, z in ((0, 0.0), (1, H * 0.46)):
        block = rbox(2 * math.pi * R / n * 0.93, 0.3, H * 0.46, 0.07, mat=wall)
        for i in range(n):
            o = block if i == 0 else twin(block)
            a = 2 * math.pi * (i + row / 2) / n
            o.matrix_world = Matrix.Translation((math.sin(a) * R, -math.cos(a) * R, z + H * 0.23)) @ Matrix.Rotation(
                a, 4, 'Z'
            )
    mesh(
        S(
            lambda p: (
                np.hypot(
                    np.maximum(np.abs(np.hypot(p[:, 0], p[:, 1]) - R) - 0.13, 0), np.maximum(np.abs(p[:, 2]) - 0.035, 0)
                )
                - 0.07
            )
        ).at(0, 0, H + 0.03),
        'rim',
        n=130,
        mat=rim,
    )
    for i in range(8):
        a = math.radians(45 * i + 22.5)
        o = mesh(prism(star(8, 0.1, 0.075), 0.05, 0.015), 'stud', n=40, mat=gold) if i == 0 else twin(o)
        o.matrix_world = Matrix.Translation((math.sin(a) * R, -math.cos(a) * R, H + 0.14))
    mesh(cyl(R - 0.08, 0.05).at(0, 0, 0.02), 'floor', n=60, mat=st.toy('#173a78', '#122c60', rough=0.5))
    mesh(
        S(lambda p: np.abs(np.hypot(p[:, 0], p[:, 1]) - (R - 0.12)) - 0.02) & box(3, 3, H, 0.01).at(0, 0, H / 2),
        'inside',
        n=90,
        mat=st.toy('#2a62b4', '#142f68', rough=0.5),
    )
    if stage != 'empty':
        z = H * 0.52 if stage == 'half' else H - 0.02
        swell = ellipsoid(R - 0.1, R - 0.1, 0.1 if stage == 'half' else 0.2).at(0, 0, z)
        mesh(swell, 'light', n=110, mat=st.toy('#58f4ff', '#1fb4f4', rough=0.12, coat=1, emit=0.75))
        if stage == 'full':
            # under the roof only the front of the water shows
            stars = (
                ((0, -0.06, 0.40, 0), (-0.46, 0.16, 0.22, 22), (0.46, 0.14, 0.24, -18))
                if level == 1
                else ((0, -0.52, 0.24, 0), (-0.42, -0.34, 0.17, 20), (0.42, -0.34, 0.17, -20))
            )
            for x, y, r, t in stars:
                put(star_coin(st.toy('#ffe98a', '#ffad1f', emit=0.3, rough=0.2), r), x, y, z + 0.16 + r * 0.82, t)
    if level == 2:
        post = mesh(capsule((0, 0, 0), (0, 0, 1.1), 0.085), 'post', n=60, mat=rim)
        for i, a in enumerate((45, 135, 225, 315)):
            o = post if i == 0 else twin(post)
            o.matrix_world = Matrix.Translation((R * math.cos(math.radians(a)), R * math.sin(math.radians(a)), H))
        roof = lathe([(0, 0), (R * 1.12, 0), (R * 1.04, 0.16), (R * 0.62, 0.56), (0, 0.86)], [0, 0.05, 0.1, 0.25, 0.1])
        put(
            mesh(
                roof.flute(12, 0.08), 'roof', n=130, mat=st.toy('#16bfc9', '#0a62a6', rough=0.24, coat=0.7, glow=0.30)
            ),
            0,
            0,
            H + 1.05,
        )
        put(
            mesh(melt(sphere(0.13), capsule((0, 0, 0), (0, 0, 0.34), 0.06, 0.02), 0.08), 'knob', n=50, mat=gold),
            0,
            0,
            H + 1.98,
        )


def cart(level, stage):
    """A mine cart seen from its side and a little from above."""
    gold, dark = st.gold(), st.toy('#5a4a86', '#2f2a58', rough=0.35, coat=0.5)
    body = (
        st.toy('#e8894a', '#a8483c', rough=0.42)
        if level == 1
        else st.toy('#2f7fd0', '#1c4a9a', rough=0.26, coat=0.7, glow=0.3)
    )
    L, D, H = (1.9, 1.25, 0.95) if level == 1 else (2.15, 1.4, 1.05)
    hull = carve(box(L, D, H, 0.16), box(L * 0.84, D * 0.78, H, 0.12).at(0, 0, 0.2), 0.05).taper(
        -H / 2, H / 2, 0.74, 1.0
    )
    mesh(hull.at(0, 0, 0.42 + H / 2), 'hull', n=140, mat=body)
    top = 0.42 + H
    for y in (-1, 1):
        put(rbox(L * 1.05, 0.17, 0.17, 0.07, mat=gold), 0, y * D * 0.455, top - 0.02)
    for x in (-1, 1):
        put(rbox(0.17, D * 1.02, 0.17, 0.07, mat=gold), x * L * 0.465, 0, top - 0.008)
    put(rbox(L * 0.98, D * 0.78, 0.16, 0.06, mat=dark), 0, 0, 0.4)
    put(mesh(prism(star(8, 0.27, 0.205), 0.1, 0.03).rot(78), 'badge', n=80, mat=gold), 0, -D * 0.46, 0.42 + H * 0.5)
    for x in (-1, 1):
        for y in (-1, 1):
            put(mesh(cyl(0.31, 0.17, 0.06).rot(90), 'wheel', n=60, mat=dark), x * L * 0.30, y * D * 0.42 + 0.05, 0.31)
            put(mesh(cyl(0.13, 0.12, 0.04).rot(90), 'hub', n=40, mat=gold), x * L * 0.30, y * D * 0.42 - 0.1, 0.31)
    if stage == 'empty':
        return
    floor = top - 0.52 if stage == 'half' else top - 0.12
    heap = 0.10 if stage == 'half' else 0.34
    mesh(
        ellipsoid(L * 0.36, D * 0.32, 0.1 + heap).at(0, 0, floor - 0.08),
        'heap',
        n=60,
        mat=st.toy('#1c9fd8', '#1560ae', rough=0.2, coat=0.8),
    )
    stones = [brilliant(0.34, colours) for colours in (CYAN, CYAN, VIOLET)]
    for i, (x, y, size) in enumerate(
        (
            (-0.45, 0.22, 0.9),
            (0.05, 0.28, 1),
            (0.48, 0.2, 0.9),
            (-0.56, -0.14, 0.85),
            (-0.2, -0.1, 1.1),
            (0.26, -0.1, 1.1),
            (0.6, -0.16, 0.8),
            (0.02, -0.28, 0.85),
        )
    ):
        o = twin(stones[(i * 2) % 3])
        hill = max(0, 1 - (x / 0.75) ** 2 - (y / 0.6) ** 2)
        turn = Euler((0.5 * (y < 0) + 0.25, 0.9 * x, i * 1.1)).to_matrix().to_4x4()
        o.matrix_world = (
            Matrix.Translation(
                (
                    x * L / 1.9 * (0.92 if stage == 'half' else 1.04),
                    y * D / 1.25 * (1 if stage == 'half' else 1.3),
                    floor + 0.10 + heap * hill,
                )
            )
            @ turn
            @ Matrix.Scale(size * (1 if stage == 'half' else 1.22), 4)
        )
    for o in stones:
        o.hide_render = True
        o['nofit'] = 1


def picture(name, path):
    kind, _, level, *stage = name.split('-')
    stage = stage[0] if stage else 'full'
    level = int(level)
    st.begin(128)
    old = set(bpy.data.objects)
    (well if kind == 'xp' else cart)(level, stage)
    if kind == 'gem':
        [put(o, rz=-24) for o in set(bpy.data.objects) - old if not o.get('nofit')]
    st.catcher(4)
    st.lights(center=(0, 0, 0.8), radius=1.6)
    look, scale = {
        ('xp', 1): ((0, 0, 0.82), 2.55),
        ('xp', 2): ((0, 0, 1.26), 3.4),
        ('gem', 1): ((0, 0, 0.92), 2.75),
        ('gem', 2): ((0, 0, 1.0), 3.0),
    }[kind, level]
    st.camera(pitch=35, ortho=True, look=look, scale=scale)
    st.shoot(path, 256 if kind == 'xp' else 320, post=st.trim_shadow(0.2, 0.7, border=0.06))


ALL = [f'xp-miner-{n}-{s}' for n in (1, 2) for s in STAGES] + [f'gem-miner-1-{s}' for s in STAGES] + ['gem-miner-2']
if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    for name in a[1:] or ALL:
        picture(name, f'{a[0] if a else "out"}/{name}.png')
