"""Small icons of the app: thick toy shapes that are still recognisable at 24 px.
blender -b -P art/run.py -- app/icons.py [out folder] [gem lock ...]
"""

import math

import numpy as np
from app.icon_parts import bow, paint, rod, slab, solid
from studio import scene
from studio.gems import brilliant, CYAN
from studio.meshes import rounded_box
from studio.objects import group, place, pose
from studio.outlines import rectangle, star
from studio.shapes import box, capsule, common, cylinder, ellipsoid, lathe, melt, plane, prism, Shape, sphere, torus


# ---------------------------------------------------------------- one function per icon
def audio():
    slab([(-0.62, -0.30), (0.1, -0.86), (0.1, 0.86), (-0.62, 0.30)], 0.6, 'white', edge=0.11)
    solid(box(0.52, 0.56, 0.74, 0.16).at(-0.74, 0, 0), 'sky')
    for r, a in ((0.42, 44), (0.84, 46)):
        rod(bow(r, -a, a, at=(0.16, 0)), 0.115, 'gold')


def history():
    solid(cylinder(0.68, 0.3, 0.09).turn(90).at(0, 0.15, 0), 'blue')
    solid(cylinder(0.53, 0.1, 0.04).turn(90).at(0, -0.12, 0), 'cream')
    rod([(0, -0.26, 0.30), (0, -0.26, 0), (0.22, -0.26, -0.14)], 0.065, 'navy')
    rod(bow(0.93, 146, -140), 0.115, 'gold')
    slab([(-0.31, 0), (0.31, 0), (0, 0.44)], 0.28, 'gold', at=(-0.78, 0.54), turn=-150, edge=0.07)


def gem():
    place(brilliant(1, CYAN, 0.9), turn=11)


def sword():
    slab([(-0.17, -0.25), (0.17, -0.25), (0.17, 1.0), (0, 1.32), (-0.17, 1.0)], 0.16, 'white', edge=0.05)
    slab(rectangle(0.09, 1.0), 0.2, 'sky', at=(0, 0.36), edge=0.03)
    solid(capsule((-0.34, 0, -0.3), (0.34, 0, -0.3), 0.105), 'gold')
    solid(capsule((0, 0, -0.36), (0, 0, -0.66), 0.095), 'coral')
    solid(sphere(0.15).at(0, 0, -0.80), 'gold', 60)


def swords():
    for turn, y in ((42, 0.14), (-42, -0.14)):
        pose(pose(group(sword), z=-0.22), y=y, turn=(0, turn, 0))


def cup():
    solid(
        lathe(
            [
                (0, 0),
                (0.34, 0),
                (0.30, 0.12),
                (0.11, 0.20),
                (0.11, 0.34),
                (0.42, 0.56),
                (0.56, 1.12),
                (0.46, 1.12),
                (0.36, 0.66),
                (0, 0.5),
            ],
            0.04,
        ),
        'gold',
    )
    for t in (1, -1):
        rod(
            [(t * x, 0, z_) for x, z_ in ((0.44, 0.98), (0.74, 1.0), (0.80, 0.78), (0.66, 0.58), (0.38, 0.56))],
            0.075,
            'gold',
            0.04,
        )
    slab(star(5, 0.24, 0.13), 0.12, 'white', y=-0.50, at=(0, 0.84), edge=0.025)


def podium():
    for x, h, c in ((0, 0.62, 'blue'), (-0.66, 0.42, 'turquoise'), (0.66, 0.28, 'coral')):
        place(rounded_box(0.68, 0.66, h, 0.08, material=paint(c)), x, 0, h / 2)
    pose(group(cup), z=0.60, scale=1.12)


def level():
    slab(star(8, 1, 0.79), 0.26, 'sky', edge=0.06, turn=22.5)
    slab(star(8, 0.84, 0.66), 0.26, 'blue', y=-0.06, edge=0.05, turn=22.5)


def lock():
    rod([(-0.42, 0, 0.0), *bow(0.42, 180, 0, at=(0, 0.42)), (0.42, 0, 0)], 0.145, 'steel')
    slab(rectangle(1.5, 1.16), 0.62, 'gold', at=(0, -0.48), edge=0.2)
    solid(sphere(0.17).stretch(1, 0.4, 1).at(0, -0.31, -0.38), 'navy', 60)
    solid(capsule((0, -0.31, -0.42), (0, -0.31, -0.70), 0.075, 0.09), 'navy', 60)


def figure(head, body):
    solid(sphere(0.47).at(0, 0, 0.50), head)
    solid(common(ellipsoid(0.86, 0.50, 0.82).at(0, 0, -0.86), plane((0, 0, -1), 0.86), 0.16), body)


def member():
    figure('grey', 'grey')


def member_active():
    figure('skin', 'turquoise')


def crown():
    teeth = [(-1, 0), (-1.04, 1.12), (-0.5, 0.56), (0, 1.40), (0.5, 0.56), (1.04, 1.12), (1, 0)]
    body = prism(teeth, 0.34, 0.09).turn(90)
    solid(body, 'gold', 140)
    for x, z, c in ((-1.04, 1.20, 'coral'), (0, 1.52, 'coral'), (1.04, 1.20, 'coral')):
        solid(sphere(0.17).at(x, 0, z), c, 50)
    solid(box(2.08, 0.44, 0.34, 0.12).at(0, 0, 0.08), 'orange')
    for x, c in ((-0.6, 'sky'), (0, 'sky'), (0.6, 'sky')):
        solid(ellipsoid(0.13, 0.08, 0.11).at(x, -0.21, 0.08), c, 50)


def upright_bell():
    solid(
        lathe(
            [(0, 0), (0.92, 0), (0.88, 0.18), (0.62, 0.42), (0.56, 0.95), (0.32, 1.32), (0, 1.38)],
            [0, 0.06, 0.12, 0.2, 0.25, 0.2, 0.1],
        ),
        'gold',
        140,
    )
    solid(torus(0.13, 0.06).turn(90).at(0, 0, 1.47), 'gold', 60)
    solid(sphere(0.27).at(0, 0, -0.17), 'coral', 70)


def bell():
    pose(group(upright_bell), turn=(0, 14, 0))


def verified():
    slab(star(8, 1, 0.80), 0.3, 'blue', edge=0.09, turn=22.5)
    rod([(-0.42, -0.2, 0.02), (-0.1, -0.2, -0.32), (0.46, -0.2, 0.34)], 0.135, 'white')


def gear():
    tooth = box(0.42, 0.40, 0.44, 0.1).at(0.86, 0, 0)
    lathe([(0.36, -0.2), (0.80, -0.2), (0.80, 0.2), (0.36, 0.2)], 0.06)
    ring = Shape(
        lambda p: (
            np.hypot(
                np.maximum(np.abs(np.hypot(p[:, 0], p[:, 1]) - 0.58) - 0.16, 0), np.maximum(np.abs(p[:, 2]) - 0.12, 0)
            )
            - 0.09
        )
    )
    solid(melt(ring, tooth.ring(8, math.pi / 8), 0.08).turn(90), 'steel', 150)
    solid(torus(0.37, 0.075).turn(90).at(0, -0.17, 0), 'blue', 90)


def stall():
    place(rounded_box(1.9, 0.7, 0.62, 0.08, material=paint('turquoise')), 0, 0, -0.62)
    place(rounded_box(2.06, 0.86, 0.14, 0.05, material=paint('cream')), 0, -0.02, -0.28)
    for x in (-0.86, 0.86):
        solid(capsule((x, 0.02, -0.3), (x, 0.02, 0.5), 0.07), 'wood', 70)
    for i in range(5):
        awning = melt(
            box(0.415, 0.7, 0.20, 0.06).turn(28).at(0, 0.0, 0.14),
            capsule((0, -0.36, -0.14), (0, -0.36, 0.0), 0.2),
            0.06,
        )
        place(solid(awning, 'coral' if i % 2 == 0 else 'white', 70), (i - 2) * 0.42, -0.08, 0.54)
    for x, c in ((-0.5, 'orange'), (-0.12, 'green'), (0.3, 'gold')):
        solid(sphere(0.19).at(x, -0.12, -0.08), c, 50)


def bubble(width, height, material, tail):
    """Speech bubble; its tail points to the right (1) or to the left (-1)."""
    body = box(width, 0.42, height, 0.205)
    point = capsule((tail * width * 0.22, 0, -height * 0.35), (tail * width * 0.40, 0, -height * 0.74), 0.17, 0.035)
    return solid(melt(body, point, 0.1), material)


def bubbles():
    place(bubble(1.5, 1.06, 'turquoise', -1), -0.30, 0.2, 0.38)
    place(bubble(1.5, 1.06, 'white', 1), 0.32, -0.22, -0.28)
    for i in (-1, 0, 1):
        solid(sphere(0.115).at(0.32 + 0.36 * i, -0.44, -0.28), 'blue', 40)


def bars():
    for x, h, c in ((-0.66, 0.75, 'coral'), (0, 1.25, 'gold'), (0.66, 1.8, 'turquoise')):
        solid(box(0.5, 0.5, h, 0.13).at(x, 0, h / 2), c, 90)


def arrow():
    slab(
        [(-0.95, -0.26), (0.06, -0.26), (0.06, -0.78), (1.0, 0), (0.06, 0.78), (0.06, 0.26), (-0.95, 0.26)],
        0.42,
        'white',
        edge=0.12,
    )


def friends():
    pose(group(figure, 'skin', 'coral'), 0.58, 0.45, scale=0.84)
    pose(group(figure, 'skin', 'turquoise'), -0.34)


def bag():
    solid(box(1.5, 0.8, 1.55, 0.34), 'coral')
    solid(box(1.1, 0.3, 0.66, 0.14).at(0, -0.42, -0.36), 'orange')
    rod(bow(0.26, 0, 180, at=(0, 0.74)), 0.09, 'navy')
    solid(box(1.56, 0.5, 0.42, 0.18).at(0, -0.24, 0.36), 'orange')
    solid(box(0.24, 0.2, 0.34, 0.07).at(0, -0.5, 0.16), 'gold', 60)
    for t in (1, -1):
        solid(box(0.3, 0.5, 0.7, 0.13).at(t * 0.82, 0.02, -0.36), 'violet', 70)


def glove():
    """The mascot's hand with one finger pointing down."""
    palm = melt(
        box(0.92, 0.5, 0.86, 0.24),
        capsule((-0.26, 0, -0.2), (-0.28, -0.02, -1.12), 0.19, 0.165),
        capsule((0.40, -0.1, 0.1), (0.66, -0.16, -0.38), 0.16, 0.14),
        0.07,
    )
    solid(palm, 'white', 150)
    for i in (0, 1, 2):
        solid(
            capsule((0.02 + 0.235 * i, -0.17, -0.18), (0.02 + 0.235 * i, -0.25, -0.48 + 0.05 * i), 0.155), 'white', 70
        )
    solid(box(0.98, 0.56, 0.3, 0.13).at(0, 0, 0.60), 'gold')
    solid(box(0.84, 0.46, 0.62, 0.14).at(0, 0, 0.96), 'blue')


def hand():
    """The fingertip points to the lower left corner."""
    pose(group(glove), turn=(0, 45, 0))


ICONS = {
    'audio': audio,
    'history': history,
    'gem': gem,
    'home': swords,
    'leaderboard': podium,
    'level': level,
    'lock': lock,
    'member': member,
    'owner': crown,
    'member-active': member_active,
    'notifications': bell,
    'verified': verified,
    'settings': gear,
    'shop': stall,
    'social': bubbles,
    'stats': bars,
    'back': arrow,
    'friends': friends,
    'items': bag,
    'hand': hand,
}
# rendered straight from the front, so that their outline stays even
FLAT = ('level', 'verified', 'hand', 'back')


def picture(name, path):
    scene.begin(128)
    ICONS[name]()
    flat = name in FLAT
    scene.lights(yaw=0 if flat else -14)
    scene.camera(
        pitch=26 if name == 'gem' else 0 if flat else 10,
        yaw=0 if flat else -14,
        lens=110,
        margin=0.012,
        size=400 if name == 'hand' else 200,
    )
    scene.shoot(path, 360 if name == 'hand' else 200)


def main(out, *names):
    for name in names or ICONS:
        picture(name, f'{out}/icon-{name}.png')
