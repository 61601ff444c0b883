"""Meadow under the castle of the profile sheet: repeats downwards without a seam.
blender -b -P art/run.py -- castle/ground.py [out folder]"""

import sys, random

import bpy
from studio import scene as st
from castle import levels as k
from studio.shapes import *
from castle.levels import twin, M
from mathutils import Matrix, Vector

WIDTH, SIZE = 6.4, (960, 480)
PERIOD = WIDTH * SIZE[1] / SIZE[0] / math.sin(math.radians(k.PITCH))  # length of ground that one picture shows
A = lambda h: np.array(st.rgb(h), np.float32)


def meadow(x, y):
    """Every wave fits a whole number of times into the period."""
    w = 2 * np.pi * y / PERIOD
    n = (
        np.sin(w + 1.3 * x + np.sin(2 * w))
        + np.sin(2 * w - 1.9 * x + 1)
        + 0.7 * np.sin(3 * w + 2.3 * x + 2)
        + 0.6 * np.sin(1.1 * x + 2 * np.sin(w))
    )
    t = np.clip(n / 4 + 0.5, 0, 1)
    t = t * t * (3 - 2 * t)
    return 0.07 * t, A('#5aac54') + (A('#8ccb5c') - A('#5aac54')) * t[:, None]


def scene():
    k.materials()
    rnd = random.Random(11)
    land(
        meadow,
        -WIDTH * 0.7,
        WIDTH * 0.7,
        -PERIOD * 1.6,
        PERIOD * 1.6,
        0.04,
        st.toy('#90d858', paint=True, rough=0.6, coat=0.05, glow=0.12),
    )
    tuft = mesh(
        melt(
            *[capsule((0.03 * i, 0, 0), (0.085 * i, 0.0, 0.2 - 0.025 * abs(i)), 0.035, 0.012) for i in (-1, 0, 1)], 0.02
        ),
        'tuft',
        n=40,
        mat=M['leaf'],
    )
    rock = mesh(
        melt(box(0.34, 0.26, 0.2, 0.08).rot(8, 5, 20), box(0.2, 0.2, 0.14, 0.05).at(0.2, -0.07, -0.02), 0.06),
        'rock',
        n=40,
        mat=M['rock'],
    )
    flowers = [
        mesh(
            melt(
                *[sphere(0.05).at(0.06 * math.cos(i * 1.2566), 0.06 * math.sin(i * 1.2566), 0.07) for i in range(5)],
                0.02,
            )
            | sphere(0.035).at(0, 0, 0.11),
            'flower',
            n=36,
            mat=st.toy(c, c, glow=0.2),
        )
        for c in ('#ffffff', '#ff8796', '#ffd24a')
    ]

    def plant(o, x, y, s):
        for turn in (-1, 0, 1):
            twin(o).matrix_world = Matrix.Translation(
                (x, y + turn * PERIOD, float(meadow(np.array([x]), np.array([y]))[0][0]))
            ) @ Matrix.Scale(s, 4)

    for _ in range(34):
        plant(tuft, rnd.uniform(-3.3, 3.3), rnd.uniform(0, PERIOD), rnd.uniform(0.8, 1.3))
    for _ in range(7):
        x, y, f = rnd.uniform(-3, 3), rnd.uniform(0, PERIOD), rnd.choice(flowers)
        for _ in range(4):
            plant(f, x + rnd.gauss(0, 0.2), y + rnd.gauss(0, 0.25), rnd.uniform(0.8, 1.2))
    for _ in range(5):
        plant(rock, rnd.uniform(-3, 3), rnd.uniform(0, PERIOD), rnd.uniform(0.6, 1))
    for o in (tuft, rock, *flowers):
        o.hide_render = True


def sun(direction, power, colour, soft):
    """Even light, the same at both ends of the picture."""
    L = bpy.data.lights.new('sun', 'SUN')
    L.energy = power
    L.color = st.rgb(colour)
    L.angle = soft
    o = bpy.data.objects.new('sun', L)
    bpy.context.scene.collection.objects.link(o)
    o.rotation_euler = Vector(direction).to_track_quat('-Z', 'Y').to_euler()


if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    st.begin(128)
    scene()
    st.lights(center=(0, 0, 0), radius=3, key=0, rim=0)
    bpy.data.objects['low'].hide_render = True
    sun((2.6, 2.6, -3.4), 3.1, '#fff0dc', 0.3)
    sun((-2.8, -2.6, -1.6), 0.5, '#9fdcff', 0.3)
    st.camera(pitch=k.PITCH, ortho=True, look=(0, 0, 0), scale=WIDTH)
    st.shoot(f'{a[0] if a else "out"}/ground.png', SIZE)
