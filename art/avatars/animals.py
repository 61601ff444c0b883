"""Animal faces: fur, muzzle, ears and the features of each kind."""

import math

import numpy as np
from avatars.face_parts import eyes, pair, smile, solid, toy
from studio.materials import linear
from studio.meshes import mesh
from studio.patterns import blend, smooth_step
from studio.shapes import capsule, ellipsoid, lathe, melt, sphere, tube

# fur, muzzle, ears, ear lining, ground, extras
ANIMALS = [
    ('#f28a35', '#fff1dc', 'pointed', '#5b3140', 'turq', 'cheeks'),
    ('#a8683f', '#f3cfa0', 'round', '#e0a070', 'leaf', ''),
    ('#fbf7ff', '#ffffff', 'round', '#35294a', 'rose', 'panda'),
    ('#ffc14a', '#fff4dc', 'round', '#d9792e', 'sky', 'mane'),
    ('#ffb04a', '#fff1dc', 'pointed', '#ffb9b0', 'violet', 'stripes whiskers'),
    ('#aab6d6', '#eef1ff', 'big', '#ffc0cc', 'sun', 'koala'),
    ('#fdf3ff', '#ffffff', 'long', '#ffb3c6', 'leaf', ''),
    ('#f6b455', '#fff4e0', 'round', '#5d3a33', 'sky', 'cheetah'),
    ('#7fd451', '#d9f59a', 'none', '#fff', 'sand', 'frog'),
    ('#8d96bd', '#f3f4ff', 'pointed', '#d7dcf2', 'night', 'cheeks'),
    ('#e3a35c', '#fff4e2', 'round', '#ffc2ae', 'sun', 'cheeks'),
    ('#34427e', '#ffffff', 'none', '#fff', 'rose', 'penguin'),
    ('#ffd94f', '#ffd94f', 'none', '#fff', 'sky', 'chick'),
    ('#c2c8da', '#ffe9ee', 'big', '#ffa9bd', 'violet', 'whiskers'),
    ('#b4502f', '#fff1dc', 'pointed', '#fff1dc', 'sun', 'cheeks'),
    ('#3b3050', '#6c5a8c', 'pointed', '#ff9fb4', 'leaf', 'whiskers'),
    ('#f3f6ff', '#ffffff', 'round', '#ffc0cc', 'turq', ''),
    ('#6ac0e8', '#c9f2ff', 'big', '#9fdcf4', 'rose', 'trunk'),
    ('#9d7cf0', '#e2d4ff', 'pointed', '#6a48c8', 'sun', 'unicorn'),
    ('#dc9a5c', '#fff6e6', 'leaf', '#ffc9b4', 'night', 'gazelle'),
]


# ---------------------------------------------------------------- animals
def ears(kind, fur, lining):
    if kind == 'round':
        pair(ellipsoid(0.29, 0.16, 0.29).at(0.62, 0.08, 0.62), fur)
        pair(ellipsoid(0.17, 0.08, 0.17).at(0.62, -0.06, 0.62), lining)
    if kind == 'big':
        pair(ellipsoid(0.44, 0.16, 0.44).at(0.84, 0.1, 0.42), fur, 80)
        pair(ellipsoid(0.29, 0.08, 0.30).at(0.84, -0.04, 0.42), lining)
    if kind == 'pointed':
        ear = lambda k: tube(
            [(0.48, 0.06, 0.45), (0.60, 0.06, 0.80), (0.66, 0.04, 1.02)], [0.29 * k, 0.19 * k, 0.05], 0.1
        )
        pair(ear(1), fur, 80)
        pair(ear(0.62).at(0.01, -0.17, -0.03), lining, 70)
    if kind == 'long':
        pair(capsule((0.30, 0.08, 0.6), (0.46, 0.1, 1.26), 0.17, 0.21), fur, 80)
        pair(capsule((0.31, -0.05, 0.7), (0.46, -0.05, 1.24), 0.08, 0.12), lining, 70)
    if kind == 'leaf':
        ear = lambda k: ellipsoid(0.36 * k, 0.09, 0.17 * k).turn(0, -28)
        pair(ear(1).at(0.98, 0.1, 0.42), fur, 80)
        pair(ear(0.66).at(0.99, 0.0, 0.42), lining)


def fur_paint(fur, muzzle, extras):
    """Colours of the head: the fur, its markings and rosy cheeks."""

    def oval(x, z, middle_x, middle_z, width, height):
        """Below 1 inside the oval."""
        return np.hypot((x - middle_x) / width, (z - middle_z) / height)

    def paint(points):
        x, y, z = np.abs(points[:, 0]), points[:, 1], points[:, 2]
        front = smooth_step(0.1, 0.25, -y)
        colour = np.tile(linear(fur), (len(points), 1))
        if 'cheeks' in extras:
            cheeks = front * smooth_step(0.22, 0.27, x * 0.8 - z) * smooth_step(-0.2, -0.1, -z)
            colour = blend(colour, linear(muzzle), cheeks)
        if 'penguin' in extras:
            face = np.minimum(oval(x, z, 0.27, 0.02, 0.33, 0.4), oval(x, z, 0, -0.35, 0.45, 0.35))
            colour = blend(colour, linear(muzzle), front * (1 - smooth_step(0.95, 1.02, face)))
        if 'panda' in extras:
            patch = np.hypot((x - 0.31) / 0.21, (z + 0.02 + 0.35 * (x - 0.31)) / 0.27)
            colour = blend(colour, linear('#35294a'), front * (1 - smooth_step(0.95, 1.04, patch)))
        if 'stripes' in extras:
            brow = smooth_step(0.62, 0.74, np.cos(x * 15.5)) * smooth_step(0.33, 0.38, z) * front * (x < 0.5)
            side = smooth_step(0.6, 0.74, np.cos((z + 0.12) * 17)) * smooth_step(0.60, 0.66, x)
            colour = blend(colour, linear('#c05a2c'), brow)
            colour = blend(colour, linear('#c05a2c'), side * (z < 0.3) * (z > -0.45))
        if 'cheetah' in extras:
            # Rows of spots, every other one shifted, on forehead and sides; a dark line runs from each eye to the mouth.
            row = np.floor(z / 0.18)
            shift = 0.5 * (row % 2)
            middle_x, middle_z = (np.floor(x / 0.21 + shift) + 0.5 - shift) * 0.21, (row + 0.5) * 0.18
            is_bare = (middle_x < 0.5) & (middle_z < 0.34) & (points[:, 1] < 0)
            spot = np.where(is_bare, 1, np.hypot(x - middle_x, z - middle_z))
            colour = blend(colour, linear('#5d3a33'), 1 - smooth_step(0.045, 0.06, spot))
            along = np.clip((-0.06 - z) / 0.34, 0, 1)
            tear = np.hypot(x - 0.18 - 0.22 * along**0.6, z + 0.06 + 0.34 * along)
            colour = blend(colour, linear('#5d3a33'), front * (1 - smooth_step(0.03, 0.045, tear)))
        if 'gazelle' in extras:
            face = np.minimum(oval(x, z, 0.27, 0.05, 0.2, 0.27), oval(x, z, 0, -0.42, 0.5, 0.24))
            colour = blend(colour, linear(muzzle), front * (1 - smooth_step(0.93, 1.02, face)))
        cheek = oval(x, z, 0.56, -0.17, 0.15, 0.1)
        return blend(colour, linear('#ff7d86'), 0.38 * front * (1 - smooth_step(0.2, 1.2, cheek)))

    return paint


def animal(fur, muzzle, ear, lining, extras):
    head = melt(ellipsoid(0.84, 0.72, 0.74), ellipsoid(0.62, 0.5, 0.4).at(0, -0.08, -0.3), 0.2)
    beaked = 'penguin' in extras or 'chick' in extras
    skin = toy(fur, paint=True, glow=0.12)
    mesh(head, 'head', cells=140, material=skin, paint=fur_paint(fur, muzzle, extras))
    solid(ellipsoid(0.86, 0.6, 0.7).at(0, 0.12, -1.34), fur, glow=0.3)
    ears(ear, fur if 'panda' not in extras else lining, lining)
    if 'mane' in extras:
        solid(
            melt(
                *[
                    sphere(0.30).at(0.86 * math.cos(a), 0.16, 0.04 + 0.84 * math.sin(a))
                    for a in np.linspace(0, 6.283, 15)[:-1]
                ],
                ellipsoid(0.85, 0.3, 0.85).at(0, 0.2, 0),
                0.06,
            ),
            '#c9622e',
            140,
            glow=0.3,
        )
    if 'frog' in extras:
        pair(sphere(0.29).at(0.42, -0.1, 0.66), fur)
        eyes(0.42, 0.70, -0.36, 1.15)
        smile(-0.16, 0.38, -0.745, line='#2f7a3f')
        return
    eyes(z=0.04, y=-0.71, size=1.0)
    if beaked:
        solid(
            melt(
                capsule((0, -0.66, -0.17), (0, -0.92, -0.21), 0.15, 0.06).stretch(1.25, 1, 1),
                ellipsoid(0.16, 0.14, 0.06).at(0, -0.72, -0.28),
                0.03,
            ),
            '#ff9c24',
        )
        if 'chick' in extras:
            solid(
                tube([(0, 0, 0.7), (0.03, -0.05, 0.92), (0.14, -0.06, 1.0)], [0.1, 0.08, 0.05], 0.04)
                | tube([(0, 0, 0.7), (-0.1, 0, 0.9)], [0.1, 0.05]),
                '#ffb32e',
                60,
            )
        return
    if 'trunk' in extras:
        solid(
            tube(
                [(0, -0.66, -0.12), (0, -0.92, -0.34), (0.02, -0.98, -0.62), (0.14, -1.06, -0.78)],
                [0.2, 0.18, 0.15, 0.13],
                0.1,
            ),
            fur,
            90,
            glow=0.3,
        )
        smile(-0.36, 0.36, -0.68)
        return
    if 'koala' in extras:
        solid(ellipsoid(0.17, 0.17, 0.25).at(0, -0.76, -0.12), '#3a3358', 70, coat=0.8)
        smile(-0.43, 0.12, -0.66)
        return
    solid(
        melt(
            ellipsoid(0.21, 0.17, 0.17).at(0.13, -0.68, -0.29).mirror(0),
            ellipsoid(0.18, 0.14, 0.13).at(0, -0.68, -0.41),
            0.08,
        ),
        muzzle,
        90,
        glow=0.25,
    )
    solid(ellipsoid(0.115, 0.08, 0.08).at(0, -0.84, -0.19), '#43264a', 50, coat=0.9)
    smile(-0.36, 0.12, -0.85, line='#5b2f45')
    if 'whiskers' in extras:
        for t in (1, -1):
            for h in (0, 1):
                solid(
                    capsule((t * 0.42, -0.70, -0.28 - 0.1 * h), (t * 0.82, -0.62, -0.22 - 0.17 * h), 0.02),
                    '#ffffff',
                    50,
                )
    if 'unicorn' in extras:
        solid(lathe([(0, 0), (0.15, 0), (0, 0.62)], 0.03).flute(6, 0.1).turn(14).at(0, -0.36, 0.6), '#ffd24a', 70)
    if 'gazelle' in extras:
        horn = tube([(0.2, 0, 0.62), (0.34, 0.06, 0.88), (0.36, 0.1, 1.12), (0.26, 0.08, 1.32)], [0.11, 0.1, 0.08, 0.05], 0.06)
        pair(horn, '#6b4438', 80)
