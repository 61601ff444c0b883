"""Heaps of gems and what holds them, from a handful to a vault."""

import math

import numpy as np
from app.icon_parts import bow, paint, rod, solid
from castle.miners import cart
from studio import materials
from studio.gems import CYAN, VIOLET, brilliant
from studio.meshes import mesh, rounded_box
from studio.objects import duplicate, group, place, pose
from studio.outlines import star
from studio.shapes import box, capsule, carve, common, cylinder, ellipsoid, lathe, melt, plane, prism, sphere, torus

ROSE = ('#ffc1e4', '#ff86c8', '#e8509f')


def heap(width, depth, height, count, size=0.34, at=(0, 0, 0), seed=1):
    """Gems spread over a mound of these half sizes."""
    random = np.random.RandomState(seed)
    stones = [brilliant(size, colours) for colours in (CYAN, CYAN, VIOLET, CYAN, ROSE)]
    for i in range(count):
        away, angle = math.sqrt((i + 0.4) / count), i * 2.39996 + seed
        place(
            duplicate(stones[i % len(stones)]),
            at[0] + width * away * math.cos(angle),
            at[1] + depth * away * math.sin(angle),
            at[2] + height * (1 - away * away),
            list(random.uniform((-50, -50, 0), (20, 50, 180))),
            random.uniform(0.85, 1.12),
        )
    for stone in stones:
        stone.hide_render = True


def filling(width, depth, height, z):
    """What shows between the gems."""
    blue = materials.toy('#22a8e6', '#1560ae', rough=0.2, coat=0.8)
    mesh(ellipsoid(width, depth, height).at(0, 0, z), 'filling', cells=60, material=blue)


def badge(x, y, z, radius, colour='gold'):
    place(
        mesh(prism(star(8, radius, radius * 0.765), 0.12, 0.035).turn(90), 'badge', 80, material=paint(colour)), x, y, z
    )


def handful():
    large, small, violet = brilliant(0.62, CYAN), brilliant(0.46, CYAN), brilliant(0.5, VIOLET)
    place(large, 0.02, 0.2, 0.52, (-14, 10, 20))
    place(small, -0.72, -0.25, 0.34, (-48, -20, 10))
    place(violet, 0.66, -0.28, 0.37, (-40, 26, 60))
    place(brilliant(0.3, ROSE), -0.04, -0.66, 0.23, (-50, 10, 30))


def pouch():
    bag = lathe(
        [(0, 0), (0.78, 0), (1.0, 0.5), (0.78, 1.04), (0.5, 1.26), (0.74, 1.56), (0, 1.5)],
        [0.1, 0.3, 0.4, 0.3, 0.12, 0.06, 0.05],
    )
    mesh(bag.flute(14, 0.06), 'bag', cells=150, material=materials.toy('#f2589a', '#9a2f9c', rough=0.5, coat=0.2))
    place(solid(torus(0.56, 0.085), 'gold'), 0, 0, 1.25)
    for side in (-1, 1):
        rod([(side * 0.08, -0.58, 1.22), (side * 0.2, -0.78, 1.0), (side * 0.24, -0.92, 0.74)], 0.045, 'gold')
        place(solid(sphere(0.1), 'gold', 50), side * 0.24, -0.96, 0.68)
    badge(0, -0.98, 0.44, 0.26)
    heap(0.46, 0.42, 0.42, 9, 0.34, (0, 0, 1.62), 3)
    place(brilliant(0.34, CYAN), -1.0, -0.62, 0.25, (-46, -10, 20))
    place(brilliant(0.28, VIOLET), 0.98, -0.66, 0.21, (-46, 20, 70))


def bowl():
    outside = lathe([(0, 0), (0.5, 0), (0.42, 0.2), (1.1, 0.62), (1.32, 1.02), (0, 1.02)], [0, 0.06, 0.1, 0.3, 0.05, 0])
    hollow = ellipsoid(1.18, 1.18, 0.6).at(0, 0, 1.06)
    glaze = materials.toy('#19c8d2', '#0b62b4', rough=0.22, coat=0.8, glow=0.35)
    mesh(carve(outside.flute(16, 0.06), hollow, 0.03), 'bowl', cells=170, material=glaze)
    place(solid(torus(1.27, 0.085), 'gold', 150), 0, 0, 1.02)
    place(solid(torus(0.46, 0.07), 'gold', 90), 0, 0, 0.2)
    filling(1.1, 1.1, 0.34, 0.96)
    heap(0.98, 0.92, 0.66, 24, 0.37, (0, 0, 1.16), 5)


def chest():
    width, depth, height = 2.3, 1.4, 0.9
    wood = materials.toy('#d9803f', '#8f3f38', rough=0.42, coat=0.35)
    body = carve(box(width, depth, height, 0.08), box(width - 0.3, depth - 0.3, height, 0.06).at(0, 0, 0.2), 0.03)
    mesh(body.at(0, 0, height / 2), 'body', cells=160, material=wood)
    pose(group(lid, width, depth / 2, wood), 0, depth / 2, height + 0.02, (-72, 0, 0))
    gold = materials.gold()
    for x in (-1, 1):
        place(rounded_box(0.24, depth + 0.12, height + 0.04, 0.07, material=gold), x * (width / 2 - 0.1), 0, height / 2)
        place(rounded_box(0.25, depth - 0.32, height, 0.03, material=wood), x * (width / 2 - 0.16), 0, height / 2 + 0.1)
    place(rounded_box(width + 0.08, 0.16, 0.16, 0.06, material=gold), 0, -depth / 2, height - 0.02)
    place(rounded_box(width + 0.08, 0.16, 0.16, 0.06, material=gold), 0, -depth / 2, 0.09)
    badge(0, -depth / 2 - 0.1, height * 0.56, 0.34)
    solid(sphere(0.11).at(0, -depth / 2 - 0.18, height * 0.56), 'coral', 40)
    filling(width * 0.44, depth * 0.42, 0.3, height - 0.1)
    heap(width * 0.39, depth * 0.34, 0.5, 28, 0.36, (0, -0.04, height + 0.06), 7)
    place(brilliant(0.3, CYAN), -0.86, -1.06, 0.22, (-46, -10, 20))
    place(brilliant(0.26, VIOLET), 0.9, -1.0, 0.2, (-46, 20, 70))


def lid(width, radius, wood):
    """Half a barrel, its hinge on the x axis."""
    barrel = cylinder(radius, width, 0.06).turn(0, 90, 0).at(-width / 2, 0, 0)
    inside = cylinder(radius - 0.14, width - 0.28, 0.04).turn(0, 90, 0).at(-width / 2 + 0.14, 0, 0)
    half = carve(common(barrel, plane((0, 0, -1), 0), 0.03), inside, 0.02)
    mesh(half.at(0, -radius, 0), 'lid', cells=160, material=wood)
    for x in (-1, 0, 1):
        hoop = [(x * (width / 2 - 0.1), y - radius, z) for y, _, z in bow(radius, 0, 180)]
        rod(hoop, 0.085, 'gold')


def laden_cart():
    pose(group(cart, 2, 'full'), turn=-24)
    pose(group(heap, 0.86, 0.5, 0.62, 26, 0.38, (0, 0, 1.5), 9), turn=-24)
    for x, y, size, colours in ((-1.5, -0.6, 0.32, CYAN), (-1.02, -1.2, 0.26, ROSE), (1.5, -0.5, 0.3, VIOLET)):
        place(brilliant(size, colours), x, y, size * 0.74, (-46, 12 * x, 50 * x))


def vault():
    steel = materials.toy('#4f8df0', '#2b3fa6', rough=0.3, coat=0.7, glow=0.3)
    dark = materials.toy('#2b57b8', '#1c2b7c', rough=0.4, coat=0.4)
    side, depth, hole = 2.7, 1.5, 1.02
    opening = cylinder(hole, depth, 0.04).turn(90).at(0, depth / 2 - 0.25, side / 2)
    mesh(carve(box(side, depth, side, 0.26).at(0, 0, side / 2), opening, 0.04), 'safe', cells=170, material=steel)
    place(solid(torus(hole + 0.05, 0.12).turn(90), 'gold', 150), 0, -depth / 2, side / 2)
    for x in (-1, 1):
        for z in (0.3, side - 0.3):
            place(solid(sphere(0.13).stretch(1, 0.6, 1), 'gold', 40), x * (side / 2 - 0.3), -depth / 2, z)
        place(rounded_box(0.5, depth * 0.8, 0.2, 0.08, material=dark), x * 0.85, 0, -0.04)
    pose(group(door, hole, steel), -hole - 0.2, -depth / 2 - 0.16, side / 2, -112)
    heap(0.86, 0.5, 1.1, 30, 0.38, (0, -0.25, 0.62), 11)
    heap(1.25, 0.62, 0.5, 34, 0.36, (0.16, -1.25, 0.24), 13)


def door(radius, steel):
    """Round, closed in the plane y = 0, its hinge on the z axis."""
    mesh(cylinder(radius, 0.3, 0.08).turn(90).at(radius + 0.1, 0.1, 0), 'door', cells=130, material=steel)
    place(solid(torus(radius - 0.06, 0.09).turn(90), 'gold', 130), radius + 0.1, -0.2, 0)
    badge(radius + 0.1, -0.24, 0, 0.62)
    place(solid(torus(0.3, 0.07).turn(90), 'white', 80), radius + 0.1, -0.4, 0)
    solid(capsule((0, 0, -0.4), (0, 0, 0.4), 0.13), 'gold', 70)


def gift():
    solid(box(1.7, 1.7, 1.25, 0.12).at(0, 0, 0.64), 'coral')
    solid(box(1.92, 1.92, 0.42, 0.13).at(0, 0, 1.4), 'coral')
    for x, y in ((0.42, 1.78), (1.78, 0.42)):
        solid(box(x, y, 1.22, 0.05).at(0, 0, 0.65), 'gold')
        solid(
            box(x + 0.06, y + 0.24, 0.46, 0.06).at(0, 0, 1.41)
            if x < y
            else box(x + 0.24, y + 0.06, 0.46, 0.06).at(0, 0, 1.41),
            'gold',
        )
    for side in (-1, 1):
        loop = torus(0.36, 0.15).turn(90).stretch(1.25, 1.3, 0.9).turn(0, side * -28, 0).at(side * 0.5, 0, 1.98)
        solid(loop, 'gold', 130)
        rod([(side * 0.1, -0.1, 1.74), (side * 0.45, -0.5, 1.72), (side * 0.66, -0.86, 1.68)], 0.13, 'gold')
    solid(ellipsoid(0.26, 0.25, 0.22).at(0, -0.04, 1.84), 'orange', 70)


def crown():
    """Round, eight points, open at the top; stands on the ground."""
    point = prism([(-0.42, 0), (0.42, 0), (0.1, 0.86), (-0.1, 0.86)], 0.17, 0.06).turn(90, 0, 0).turn(0, 0, 90)
    points = point.turn(0, 12, 0).at(0.98, 0, 0.2).ring(8)
    band = carve(cylinder(1.18, 0.5, 0.05), cylinder(0.9, 1, 0.02).at(0, 0, -0.2), 0.02)
    mesh(melt(band, points, 0.08), 'crown', cells=190, material=materials.gold())
    for height in (0.05, 0.49):
        place(solid(torus(1.15, 0.08), 'orange', 150), 0, 0, height)
    for i in range(8):
        angle = math.radians(45 * i)
        x, y = math.cos(angle), math.sin(angle)
        place(solid(sphere(0.15), 'coral', 40), 1.2 * x, 1.2 * y, 1.18)
        jewel = materials.toy('#5ff2ff' if i % 2 else '#d08bff', rough=0.1, coat=1, emit=0.25)
        turned = math.radians(45 * i + 22.5)
        place(
            mesh(ellipsoid(0.07, 0.16, 0.14), 'jewel', cells=40, material=jewel),
            1.18 * math.cos(turned),
            1.18 * math.sin(turned),
            0.27,
            45 * i + 22.5,
        )


def cushion():
    velvet = materials.toy('#ff5f86', '#9c2b93', rough=0.6, coat=0.1, glow=0.45)
    pillow = melt(ellipsoid(1.45, 1.1, 0.4), box(2.9, 2.1, 0.2, 0.1), 0.3)
    mesh(pillow.at(0, 0, 0.42), 'cushion', cells=150, material=velvet)
    corners = [(-1.5, -1.08), (1.5, -1.08), (1.5, 1.08), (-1.5, 1.08)]
    rod([(x, y, 0.42) for x, y in (*corners, corners[0])], 0.075, 'gold')
    for x, y in corners:
        place(solid(melt(sphere(0.15), capsule((0, 0, 0), (0, 0, -0.28), 0.07, 0.16), 0.05), 'gold', 60), x, y, 0.44)
