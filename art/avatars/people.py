"""People's faces: skin, hair style, clothes and accessories."""

import math
import random

import numpy as np
from avatars.face_parts import eyes, pair, smile, solid, toy
from studio.materials import linear
from studio.meshes import mesh
from studio.patterns import blend, smooth_step
from studio.shapes import box, capsule, carve, common, ellipsoid, melt, plane, sphere, torus, tube

SKIN = dict(light='#ffd3ae', warm='#f6b98a', tan='#dd9a69', brown='#a9683f', dark='#7d4a31')
HAIR = dict(
    black='#38294a',
    brown='#7a4630',
    sand='#d69a4e',
    red='#d4572e',
    grey='#c3c6dc',
    white='#f4efff',
    blue='#3f7be0',
    pink='#ff7fae',
)

# skin, hair style, hair colour, clothes, ground, extras
PEOPLE = [
    ('warm', 'short', 'black', '#24b8c4', 'sun', ''),
    ('light', 'scarf', '#2fb7c9', '#1f6fc0', 'rose', ''),
    ('tan', 'curly', 'black', '#ff6f60', 'sky', 'glasses'),
    ('light', 'bob', 'red', '#59b946', 'violet', ''),
    ('warm', 'quiff', 'brown', '#7b4fc9', 'leaf', 'beard'),
    ('brown', 'bun', 'black', '#f5b820', 'turq', ''),
    ('light', 'bald', 'grey', '#2f7fd0', 'sand', 'beard glasses'),
    ('warm', 'scarf', '#e9557a', '#7a3b7e', 'leaf', 'glasses'),
    ('tan', 'cap', 'black', '#f0524a', 'night', ''),
    ('light', 'tails', 'sand', '#ff8fa8', 'turq', ''),
    ('dark', 'curly', 'black', '#f5b820', 'rose', ''),
    ('warm', 'bun', 'grey', '#8a5cc9', 'sky', 'glasses'),
    ('light', 'quiff', 'blue', '#26264f', 'sun', ''),
    ('tan', 'short', 'black', '#59b946', 'violet', 'moustache'),
    ('warm', 'bob', 'black', '#f0524a', 'leaf', ''),
    ('brown', 'cap', 'black', '#15a8dd', 'sand', 'beard'),
    ('light', 'scarf', '#ffc647', '#e0703a', 'night', ''),
    ('warm', 'curly', 'red', '#12a9b8', 'night', ''),
    ('light', 'short', 'sand', '#f0524a', 'turq', 'phones'),
    ('tan', 'tails', 'pink', '#2f7fd0', 'sun', ''),
]


# ---------------------------------------------------------------- people
HEAD = melt(ellipsoid(0.74, 0.70, 0.76), ellipsoid(0.55, 0.55, 0.4).at(0, -0.06, -0.42), 0.25)


def hair_cap(front, sides=-0.1):
    """A shell over the head, open at the face: `front` is the height of the hairline, `sides` how far it reaches down.
    """
    shell = ellipsoid(0.84, 0.82, 0.86).at(0, 0.05, 0.05)
    return carve(
        shell, melt(box(1.12, 1.2, 2, 0.4).at(0, -0.78, front - 1), box(3, 3, 2, 0.1).at(0, 0, sides - 1), 0.1), 0.1
    )


def hair(style, colour):
    c = HAIR.get(colour, colour)
    soft = dict(rough=0.45, coat=0.25, glow=0.3)
    if style == 'short':
        solid(melt(hair_cap(0.40), ellipsoid(0.5, 0.3, 0.2).turn(0, 12).at(-0.1, -0.48, 0.62), 0.15), c, 130, **soft)
    if style == 'quiff':
        solid(
            melt(
                hair_cap(0.46),
                tube([(-0.35, -0.5, 0.62), (0.0, -0.62, 0.84), (0.38, -0.5, 0.92)], [0.2, 0.27, 0.15], 0.1),
                0.12,
            ),
            c,
            130,
            **soft,
        )
    if style == 'curly':
        r = random.Random(3)
        balls = []
        for i in range(30):
            a, t = r.uniform(0, 6.28), r.uniform(0.05, 1.35)
            p = (0.78 * math.sin(t) * math.cos(a), 0.12 + 0.72 * math.sin(t) * math.sin(a), 0.18 + 0.74 * math.cos(t))
            if p[1] > -0.42 or p[2] > 0.62:
                balls.append(sphere(r.uniform(0.2, 0.27)).at(*p))
        solid(melt(hair_cap(0.46), *balls, 0.05), c, 150, **soft)
    if style == 'bob':
        solid(
            melt(
                hair_cap(0.38, -0.62),
                ellipsoid(0.24, 0.4, 0.5).at(0.76, 0.02, -0.3).mirror(0),
                ellipsoid(0.52, 0.2, 0.2).turn(0, -14).at(0.12, -0.60, 0.58),
                0.12,
            ),
            c,
            140,
            **soft,
        )
    if style == 'bun':
        solid(
            melt(hair_cap(0.44), ellipsoid(0.42, 0.2, 0.2).turn(0, 18).at(-0.22, -0.58, 0.56), 0.1)
            | sphere(0.36).at(0, 0.1, 1.08),
            c,
            130,
            **soft,
        )
    if style == 'tails':
        solid(melt(hair_cap(0.42), ellipsoid(0.3, 0.18, 0.18).at(0.26, -0.60, 0.56).mirror(0), 0.08), c, 130, **soft)
        pair(
            melt(
                ellipsoid(0.25, 0.25, 0.38).turn(0, -24).at(1.05, 0.05, -0.12), sphere(0.15).at(0.88, 0.05, 0.2), 0.12
            ),
            c,
            90,
            **soft,
        )
        pair(torus(0.12, 0.06).turn(0, 60).at(0.86, 0.05, 0.24), '#ffd24a')
    if style == 'cap':
        solid(hair_cap(0.30, -0.15), c, 120, **soft)
        solid(common(ellipsoid(0.90, 0.88, 0.86).at(0, 0.05, 0.1), plane((0, 0, -1), -0.40), 0.05), '#f0524a', 120)
        solid(ellipsoid(0.62, 0.55, 0.085).turn(-10).at(0, -0.78, 0.44), '#d0334f')
        solid(sphere(0.1).at(0, 0.05, 0.97), '#ffd24a', 40)
    if style == 'scarf':
        face = ellipsoid(0.60, 0.8, 0.72).at(0, -0.72, -0.06)
        solid(
            carve(
                melt(ellipsoid(0.92, 0.88, 0.95).at(0, 0.06, 0.02), ellipsoid(0.72, 0.6, 0.5).at(0, 0.02, -0.85), 0.3),
                face,
                0.09,
            ),
            c,
            150,
            glow=0.3,
        )
        solid(
            tube([(-0.5, -0.44, -0.86), (0, -0.66, -1.02), (0.52, -0.40, -0.80)], [0.2, 0.24, 0.2], 0.05),
            c,
            90,
            glow=0.3,
        )


def person(skin, style, colour, cloth, extras):
    tone = SKIN[skin]

    def paint(points):
        front = smooth_step(0.2, 0.4, -points[:, 1])
        cheek = np.hypot((np.abs(points[:, 0]) - 0.45) / 0.17, (points[:, 2] + 0.2) / 0.11)
        colour = np.tile(linear(tone), (len(points), 1))
        return blend(colour, linear('#f9695f'), 0.42 * front * (1 - smooth_step(0.2, 1.2, cheek)))

    mesh(HEAD, 'head', cells=140, material=toy(tone, paint=True, glow=0.1), paint=paint)
    if style != 'scarf':
        pair(ellipsoid(0.12, 0.1, 0.17).at(0.77, 0.02, -0.06), tone)
    solid(capsule((0, 0.05, -0.6), (0, 0.05, -1.1), 0.26), tone, 50)
    solid(ellipsoid(1.02, 0.62, 0.62).at(0, 0.1, -1.52), cloth, glow=0.3)
    solid(torus(0.33, 0.1).at(0, 0.04, -1.02), cloth, glow=0.3)
    eyes()
    solid(ellipsoid(0.085, 0.09, 0.075).at(0, -0.74, -0.15), tone, 40, glow=0.35)
    brow = HAIR.get(colour, HAIR['black']) if style != 'scarf' else HAIR['black']
    for t in (1, -1):
        solid(
            tube([(t * (0.27 + x), -0.675 + abs(x) * 0.2, 0.26 - 4 * x * x) for x in np.linspace(-0.1, 0.1, 7)], 0.032),
            brow,
            50,
        )
    hair(style, colour)
    if 'beard' in extras:
        solid(
            carve(
                melt(ellipsoid(0.70, 0.66, 0.56).at(0, -0.04, -0.46), sphere(0.3).at(0, -0.3, -0.75), 0.2),
                melt(ellipsoid(0.50, 0.6, 0.42).at(0, -0.72, -0.02), box(3, 3, 1, 0.1).at(0, 0, 0.42), 0.08),
                0.06,
            ),
            HAIR[colour],
            130,
        )
        solid(ellipsoid(0.15, 0.05, 0.07).at(0, -0.70, -0.44), '#c94f60', 40)
    else:
        smile(laughing=len(style) % 2 == 0)
    if 'moustache' in extras:
        pair(ellipsoid(0.19, 0.09, 0.075).turn(0, 14).at(0.14, -0.71, -0.27), HAIR[colour])
    if 'glasses' in extras:
        for t in (1, -1):
            solid(torus(0.205, 0.035).turn(90).at(t * 0.27, -0.78, 0.0), '#2b4fa8', 70)
        solid(capsule((-0.07, -0.80, 0.03), (0.07, -0.80, 0.03), 0.03), '#2b4fa8', 30)
    if 'phones' in extras:
        solid(torus(0.90, 0.075).turn(90).at(0, 0.05, 0.1) & plane((0, 0, -1), 0), '#2b4fa8', 120)
        pair(ellipsoid(0.17, 0.26, 0.3).at(0.90, 0.02, -0.04), '#20c7d8')
