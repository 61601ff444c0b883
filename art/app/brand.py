"""The word mark with the hoopoe above it, and the emblem of the app.
blender -b -P art/run.py -- app/brand.py [out folder] [logo | emblem]"""

import sys

import bpy
from studio import scene as st
from app import mascot
from studio.shapes import *
from mathutils import Matrix

R, GAP = 0.2, 0.385  # half of a stroke's width; from one letter's last middle line to the next one's first


def bow(cx, cz, rx, rz, a0, a1, n=14):
    return [(cx + rx * math.cos(math.radians(a)), cz + rz * math.sin(math.radians(a))) for a in np.linspace(a0, a1, n)]


# letter: width of its middle lines, strokes as (x, z) points
LETTERS = [
    (0.86, [[(0, 0), (0, 1.42), (0.86, 0), (0.86, 1.42)]]),
    (0.70, [[(0, 0.98), *bow(0.35, 0.36, 0.35, 0.36, 180, 360), (0.70, 0.98)], [(0.70, 0.98), (0.70, 0)]]),
    (0.84, [[(0, 0.98), (0.42, 0.02), (0.84, 0.98)]]),
    (0.80, [bow(0.40, 0.49, 0.40, 0.49, 0, 360, 26), [(0.80, 0.98), (0.80, 0)]]),
    (0.50, [[(0, 0.98), (0, 0)], [(0, 0.52), (0.10, 0.80), (0.28, 0.95), (0.50, 0.95)]]),
    (0.94, [bow(0.47, 0.49, 0.47, 0.49, 0, 360, 28)]),
]


def word():
    """Balloon letters on one dark cushion that holds them together."""
    x = 0
    strokes = []
    letters = []
    total = sum(w for w, _ in LETTERS) + (len(LETTERS) - 1) * GAP
    for w, lines in LETTERS:
        lift = lambda u: 0.26 * math.cos((u - total / 2) / total * 2.6)
        own = [[(x + a - total / 2, 0, b + lift(x + a)) for a, b in line] for line in lines]
        letters.append(own)
        strokes += own
        x += w + GAP
    face = st.toy('#ffe27a', '#ff8f1c', rough=0.2, coat=0.8, glow=0.5)
    for own in letters:
        mesh(
            melt(*[tube(line, R) for line in own], 0.05) if len(own) > 1 else tube(own[0], R), 'letter', n=130, mat=face
        )
    flat = lambda r, y: S(
        lambda p: (
            np.hypot(
                np.maximum(
                    np.min(
                        [tube([(a, 0, c) for a, _, c in s], 0)(p * np.array([1, 0, 1], np.float32)) for s in strokes],
                        axis=0,
                    )
                    - r,
                    0,
                ),
                np.maximum(np.abs(p[:, 1] - y) - 0.1, 0),
            )
            - 0.07
        )
    )
    mesh(flat(R + 0.07, 0.12), 'cushion', n=300, mat=st.toy('#2b62c4', '#1b2f86', rough=0.3, coat=0.6), bound=4)
    star_ = mesh(
        prism(star(8, 0.17, 0.13), 0.14, 0.04).rot(90),
        'star',
        n=60,
        mat=st.toy('#7ff6ff', '#16a6dc', rough=0.2, coat=0.8, emit=0.3),
    )
    star_.location = (total / 2 - 0.47, -0.04, 0.49 + 0.26 * math.cos(1.3 - 0.47 / total * 2.6))


def pose(arms):
    mascot.MOODS['brand'] = {**mascot.MOODS['greeting'], 'left': arms, 'right': arms}
    mascot.build('brand')


def logo(path):
    st.begin(128)
    pose('up')
    old = set(bpy.data.objects)
    for o in old:
        o.matrix_world = Matrix.Translation((0.05, 0.9, 0.40)) @ Matrix.Scale(1.74, 4) @ o.matrix_world
    word()
    st.lights(center=(0, 0, 1.5), radius=2.9)
    st.camera(pitch=3, yaw=0, lens=110, look=(0, 0, 1.98), scale=7.15)
    st.shoot(path, (690, 460), ss=2)


def emblem(path):
    """The hoopoe's face on blue: the app's icon. Its ground is opaque, systems round the corners themselves."""
    st.begin(160)
    pose('rest')
    st.lights(yaw=0, center=(0, 0, 1), radius=1.15)
    st.camera(pitch=3, yaw=-12, lens=95, look=(0.02, 0, 1.33), scale=1.78)
    st.shoot(path, 512, post=st.stage('#1457b8', '#3fc6f6', star=0.16, glow=0.3, center=(0.5, 0.5)))


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    for name in a[1:] or ('logo', 'emblem'):
        dict(logo=logo, emblem=emblem)[name](f'{a[0] if a else "out"}/{name}.png')
