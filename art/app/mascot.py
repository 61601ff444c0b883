"""Shaneh, the hoopoe chick: the friendly face of the app, half figure, in moods.
blender -b -P art/run.py -- app/mascot.py [out folder] [mood ...]"""

import math

import numpy as np
from app.mascot_moods import ARMS, MOODS
from studio import materials, scene
from studio.meshes import mesh
from studio.objects import group, place, pose
from studio.outlines import star
from studio.patterns import blend, smooth_step
from studio.shapes import capsule, carve, ellipsoid, lathe, melt, plane, prism, Shape, sphere, torus, tube

COLOURS = {
    name: materials.linear(colour)
    for name, colour in dict(body='#ff971f', belly='#fff1d2', blush='#ff6f61', navy='#27478f', white='#fff6ea').items()
}


def plain(points, name):
    """The same colour for all points, to be blended with others."""
    return np.tile(COLOURS[name], (len(points), 1))


def feather(length, material):
    """One crest feather growing up from the origin, dark tip with a pale band."""
    width = 0.125
    blade = ellipsoid(width, width * 0.55, length * 0.52).at(0, 0, length * 0.52)

    def paint(points):
        up = points[:, 2] / length + 0.35 * (points[:, 0] / width) ** 2 * 0.25
        colour = blend(plain(points, 'body'), COLOURS['white'], smooth_step(0.60, 0.625, up))
        return blend(colour, COLOURS['navy'], smooth_step(0.70, 0.725, up))

    shape = melt(blade, sphere(width * 0.5).at(0, 0, 0.05), 0.05)
    return mesh(shape, 'crest', cells=110, material=material, paint=paint)


def wing(material, gesture, side):
    """Arm-like wing with three finger feathers. side 1 = at +x, -1 = at -x."""
    *places, spread = ARMS[gesture]
    shoulder, elbow, wrist, pointing = (np.array([x * side, y, z], np.float32) for x, y, z in places)
    pointing /= np.linalg.norm(pointing)
    across = np.cross(pointing, np.array([0, 1, 0]))
    across /= np.linalg.norm(across)
    parts = [tube([shoulder, elbow, wrist], [0.13, 0.125, 0.135], 0.1)]
    middle, outer = (0.42, 0.15) if gesture == 'point' else (0.33, 0.29)
    for angle in (-spread, 0, spread):
        finger = pointing * math.cos(math.radians(angle)) + across * math.sin(math.radians(angle))
        parts.append(capsule(wrist + finger * 0.04, wrist + finger * (outer if angle else middle), 0.098, 0.066))

    def paint(points):
        along = (points - wrist) @ pointing
        colour = blend(plain(points, 'body'), COLOURS['navy'], smooth_step(-0.13, -0.12, along))
        colour = blend(colour, COLOURS['white'], smooth_step(-0.055, -0.045, along))
        return blend(colour, COLOURS['navy'], smooth_step(0.025, 0.035, along))

    mesh(melt(*parts, 0.045), 'wing', cells=150, material=material, paint=paint)


def build(mood, legs=False):
    look = MOODS[mood]
    skin = materials.toy('#ffb060', paint=True, rough=0.42, coat=0.22, glow=0.07)
    yellow = materials.toy('#ffb829', '#f47f1c', rough=0.3, coat=0.6, glow=0.3)
    red = materials.toy('#f4525a', '#b92d4c')
    turquoise = materials.toy('#17c3cf', '#0f86b4', rough=0.4, glow=0.35)
    gold = materials.gold()
    body(skin, whole=legs)
    if legs:
        stand(skin, yellow)
    scarf(turquoise, gold)
    pose(group(head, look, skin, yellow, red), 0, -0.02, 1.17, (0, look['tilt'], 0))
    wing(skin, look['left'], 1)
    wing(skin, look['right'], -1)
    if look.get('prop') == 'megaphone':
        pose(group(megaphone, turquoise, gold), -0.30, -0.86, 1.0, (22, -66, 0))
    if look.get('prop') == 'medal':
        medal(gold, red)


def body(skin, whole):
    """The half figure ends in a straight cut at z = 0."""
    shape = melt(ellipsoid(0.52, 0.45, 0.62).at(0, 0, 0.18), sphere(0.36).at(0, 0, 0.62), 0.2)

    def paint(points):
        away = np.hypot(points[:, 0] / 0.36, (points[:, 2] - 0.12) / 0.55)
        belly = smooth_step(0.0, 0.12, -points[:, 1]) * (1 - smooth_step(0.86, 1.0, away))
        return blend(plain(points, 'body'), COLOURS['belly'], belly)

    mesh(shape if whole else shape & plane((0, 0, -1), 0), 'body', cells=130, material=skin, paint=paint)


def scarf(cloth, clasp):
    ring = Shape(lambda points: torus(0.36, 0.115)(points * np.array([1, 1.06, 0.92], np.float32)) * 0.92)
    mesh(ring.turn(8).at(0, -0.015, 0.66), 'scarf', cells=130, material=cloth)
    mesh(prism(star(8, 0.135, 0.1), 0.07, 0.02).turn(78).at(0, -0.485, 0.585), 'clasp', cells=70, material=clasp)


def head(look, skin, beak_material, red):
    """Built around its own centre."""
    shape = melt(ellipsoid(0.62, 0.55, 0.53), sphere(0.3).at(0.3, -0.12, -0.17).mirror(0), 0.22)

    def paint(points):
        x, z = np.abs(points[:, 0]), points[:, 2]
        front = smooth_step(0.05, 0.2, -points[:, 1])
        face = np.minimum(np.hypot((x - 0.22) / 0.245, (z - 0.01) / 0.30), np.hypot(x / 0.30, (z + 0.2) / 0.24))
        cheek = np.hypot((x - 0.42) / 0.13, (z + 0.15) / 0.085)
        colour = blend(plain(points, 'body'), COLOURS['belly'], front * (1 - smooth_step(0.93, 1.03, face)))
        return blend(colour, COLOURS['blush'], 0.62 * front * (1 - smooth_step(0.25, 1.15, cheek)))

    mesh(shape, 'head', cells=170, material=skin, paint=paint)
    line = materials.toy('#2c3f80')
    eyes(look, line)
    beak(look, beak_material, red, line)
    if look.get('drop'):
        drop = melt(sphere(0.055), capsule((0, 0, 0.02), (0, 0, 0.12), 0.04, 0.008), 0.03)
        mesh(drop.at(0.43, -0.40, 0.27), 'drop', cells=50, material=materials.gem())
    spread, lean, size = look['crest']
    for i, length in ((-2, 0.40), (-1, 0.50), (0, 0.55), (1, 0.50), (2, 0.40)):
        part = place(feather(length * size, skin), turn=(0, spread * i, 0))
        place(part, i * 0.075, 0.02 + 0.03 * abs(i), 0.42 - 0.035 * abs(i), (-lean, 0, 0))


def eyes(look, line):
    size = look['eye']
    gaze_x, gaze_z = look['look']
    lift, slant = look['brow']
    ink = materials.toy('#1d1738', paint=True, rough=0.15, coat=1, glow=0.1)
    shine = materials.light('#ffffff', 1.2)

    def paint(points):
        dark = np.tile(np.array(materials.rgb('#1b1436')), (len(points), 1))
        return blend(dark, np.array(materials.rgb('#5a3cb4')), smooth_step(0.02, 0.15, -points[:, 2]))

    for side in (1, -1):
        if size == 'happy':  # closed, smiling eyes
            arc = [(0.105 * math.sin(a), 0, 0.10 * math.cos(a)) for a in np.linspace(-1.35, 1.35, 12)]
            closed = mesh(tube(arc, 0.028), 'eye', cells=60, material=line)
            place(closed, 0.235 * side, -0.515, 0.0, np.degrees((-0.05, 0, 0.38 * side)))
        else:
            ball = ellipsoid(0.108 * size, 0.05, 0.145 * size)
            eye = mesh(ball, 'eye', cells=60, material=ink, paint=paint)
            place(eye, 0.225 * side, -0.50, 0.045, np.degrees((-0.08, 0, 0.38 * side)))
            for radius, x, z in ((0.036, -0.035, 0.055), (0.016, 0.035, -0.05)):
                spot = mesh(ellipsoid(radius, radius * 0.5, radius * 1.1), 'shine', cells=24, material=shine)
                place(spot, 0.225 * side + x + gaze_x, -0.553 + (x * side) * 0.3, 0.045 + z + gaze_z)
        arch = [(x, 0, -4.2 * x * x) for x in np.linspace(-0.085, 0.085, 9)]
        brow = mesh(tube(arch, 0.025), 'brow', cells=60, material=line)
        turn = np.degrees((-0.35, math.radians(slant * side), 0.36 * side))
        place(brow, 0.235 * side, -0.475, 0.25 + lift, turn)


def beak(look, material, red, line):
    """Short, broad, slightly hooked beak; the lower half opens on a coral mouth."""
    opening, smile = look['mouth'], look['smile']
    upper = tube([(0, -0.43, -0.05), (0, -0.62, -0.07), (0, -0.76, -0.13)], [0.105, 0.08, 0.03], 0.08)
    mesh(upper.stretch(1.5, 1, 1), 'beak', cells=90, material=material)
    path = [
        (0, -0.40, -0.12 - 0.03 * opening),
        (0, -0.55, -0.13 - 0.12 * opening),
        (0, -0.645, -0.135 - 0.115 * opening),
    ]
    jaw = tube(path, [0.1, 0.08, 0.035], 0.06).stretch(1.4, 1, 1)
    if opening > 0.5:
        jaw = carve(jaw, ellipsoid(0.12, 0.2, 0.06).turn(20).at(0, -0.55, -0.15), 0.03)
        mouth = ellipsoid(0.135, 0.12, 0.08).turn(22).at(0, -0.50, -0.155)
        mesh(mouth, 'mouth', cells=50, material=materials.toy('#8e2344', rough=0.5))
        mesh(ellipsoid(0.085, 0.11, 0.04).turn(26).at(0, -0.55, -0.195), 'tongue', cells=50, material=red)
    else:
        for side in (1, -1):
            corner = [
                (0.14 * side, -0.525, -0.10),
                (0.19 * side, -0.52, -0.10 + 0.015 * smile),
                (0.23 * side, -0.505, -0.09 + 0.055 * smile),
            ]
            mesh(tube(corner, 0.014), 'smile', cells=60, material=line)
    mesh(jaw, 'jaw', cells=80, material=material)


def stand(skin, foot):
    """Short legs, three-toed feet and the tail, for the full figure."""

    def paint_leg(points):
        return blend(plain(points, 'body'), COLOURS['white'], smooth_step(0.52, 0.54, -points[:, 2]))

    def paint_tail(points):
        band = smooth_step(0.62, 0.64, points[:, 1]) * (1 - smooth_step(0.72, 0.74, points[:, 1]))
        return blend(plain(points, 'navy'), COLOURS['white'], band)

    for side in (1, -1):
        leg = capsule((0.23 * side, 0, -0.28), (0.25 * side, 0, -0.62), 0.17, 0.13)
        mesh(leg, 'leg', cells=60, material=skin, paint=paint_leg)
        toes = [
            capsule((0.25 * side, 0, -0.78), (0.25 * side + x, -0.34 + abs(x) * 0.3, -0.80), 0.12, 0.095)
            for x in (-0.17, 0, 0.17)
        ]
        mesh(melt(sphere(0.14).at(0.25 * side, 0.02, -0.74), *toes, 0.05), 'foot', cells=90, material=foot)
    tail = tube([(0, 0.3, -0.1), (-0.2, 0.62, -0.32), (-0.34, 0.8, -0.46)], [0.16, 0.17, 0.12], 0.05)
    mesh(tail, 'tail', cells=80, material=skin, paint=paint_tail)


def megaphone(shell, trim):
    """A horn at the beak, calling to the left of the picture."""
    horn = lathe([(0, 0), (0.09, 0), (0.13, 0.16), (0.31, 0.55), (0.27, 0.57), (0.1, 0.2), (0, 0.2)], 0.025)
    mesh(horn, 'horn', cells=110, material=shell)
    mesh(torus(0.30, 0.042).at(0, 0, 0.555), 'rim', cells=90, material=trim)
    mesh(torus(0.105, 0.04).at(0, 0, 0.02), 'lip', cells=60, material=trim)


def medal(trim, ribbon):
    """A star on a ribbon, worn on the chest."""
    for side in (1, -1):
        mesh(capsule((0.11 * side, -0.44, 0.56), (0, -0.50, 0.30), 0.05), 'ribbon', cells=60, material=ribbon)
    mesh(prism(star(8, 0.19, 0.145), 0.08, 0.025).turn(84).at(0, -0.53, 0.2), 'medal', cells=90, material=trim)


def half_figure(mood, path, size=480):
    scene.begin(128)
    build(mood)
    scene.lights(yaw=0, center=(0, 0, 1), radius=1.15)
    scene.camera(pitch=4, yaw=-14, lens=95, look=(-0.02, 0, 1.12), scale=2.2)
    scene.shoot(path, size)


def guide(mood, path):
    """The whole figure, tall, for the tutorials."""
    scene.begin(128)
    build(mood, legs=True)
    scene.lights(yaw=0, center=(0, 0, 0.7), radius=1.5)
    scene.camera(pitch=4, yaw=-14, lens=95, look=(0.03, 0, 0.68), scale=3.45)
    scene.shoot(path, (600, 900))


def main(out, *names):
    for name in names or [*MOODS, 'guide-pointing', 'guide-inviting']:
        if name.startswith('guide-'):
            guide(name.removeprefix('guide-'), f'{out}/{name}.png')
        else:
            half_figure(name, f'{out}/mascot-{name}.png')
