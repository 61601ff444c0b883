"""The room of the table arena, a tea house at night, and its table.

blender -b -P art/run.py -- props/tea_house.py OUT
"""

import math

import numpy as np
from props import toy_model
from props.toy_model import Part, Surface
from studio.materials import linear
from studio.outlines import arch, outline_distance, star
from studio.patterns import blend, noise, smooth_step
from studio.picture_file import jpeg
from studio.shapes import box, capsule, cylinder, lathe, melt, prism

RADIUS = 5.4
"""From the middle to the walls."""
WALL = 3.7
"""Height of the walls."""
TOP = 5.0
SIDES = 8

BRICK, WOOD, GOLD, NIGHT = '#8a4a34', '#4a2620', '#ffc233', '#141033'
RUBY, SAPPHIRE, EMERALD, AMBER = '#e0283c', '#2a5ee0', '#17a67a', '#ffb52e'


def screen(colours):
    """Linear colours to those of a picture file."""
    colours = np.clip(colours, 0, 1)
    return np.where(colours <= 0.0031308, colours * 12.92, 1.055 * colours ** (1 / 2.4) - 0.055)


def grid(width, height, pixels):
    """Places of a picture's pixels, lowest row first: x from -width / 2, y from 0."""
    columns, rows = round(width * pixels), round(height * pixels)
    x, y = np.meshgrid((np.arange(columns) + 0.5) / columns - 0.5, (np.arange(rows) + 0.5) / rows)
    return x * width, y * height


def inside(distance, soft):
    return np.clip(0.5 - distance / soft, 0, 1)


def distance_to(outline, x, y):
    return outline_distance(x.ravel().astype(np.float32), y.ravel().astype(np.float32), outline).reshape(x.shape)


# ---------------------------------------------------------------- walls
def bricks(x, y):
    row = np.floor(y / 0.16)
    shifted = x / 0.36 + 0.5 * (row % 2)
    column = np.floor(shifted)
    tone = np.random.RandomState(4).rand(64, 64)[(row % 64).astype(int), (column % 64).astype(int)]
    gap = np.minimum(
        np.minimum(shifted % 1, 1 - shifted % 1) * 0.36, np.minimum(y / 0.16 % 1, 1 - y / 0.16 % 1) * 0.16
    )
    colour = blend(linear(BRICK) * 0.72, linear(BRICK) * 1.15, tone)
    return colour * (0.35 + 0.65 * smooth_step(0.004, 0.02, gap))[..., None]


def window(x, y):
    """Coloured glass in a lattice of stars. Returns colours and their share of the wall."""
    frame = distance_to(arch(2.1, 2.0, 0.5), x, y)
    size = 0.42
    u, v = (x + size * 10.5) % size - size / 2, y % size - size / 2
    cell = (np.floor((x + size * 10.5) / size) + np.floor(y / size)).astype(int) % 3
    tip = distance_to(star(8, 0.2, 0.145, 0), u, v)
    panes = np.stack([linear(RUBY), linear(SAPPHIRE), linear(EMERALD)])[cell]
    colour = np.where((tip < 0)[..., None], linear(AMBER) * np.ones_like(panes), panes)
    lead = np.minimum(np.abs(tip), np.minimum(size / 2 - np.abs(u), size / 2 - np.abs(v)))
    shine = 0.30 + 0.5 * np.exp(-((x / 1.0) ** 2 + ((y - 0.9) / 1.1) ** 2))
    colour = colour * (shine * smooth_step(0.006, 0.026, lead))[..., None]
    wood = blend(linear(WOOD) * 0.5, linear(GOLD) * 0.3, inside(np.abs(frame + 0.035) - 0.012, 0.02))
    colour = np.where((frame > -0.09)[..., None], wood, colour)
    return colour, inside(frame, 0.02)


def niche(x, y):
    """A lamp on a shelf in an alcove."""
    frame = distance_to(arch(1.3, 1.7, 0.5), x, y)
    glow = np.exp(-((x / 0.42) ** 2 + ((y - 0.55) / 0.55) ** 2))
    colour = blend(linear(NIGHT) * 0.6 + linear(BRICK) * 0.25, linear('#ff9a3c') * 0.8, glow)
    rim = inside(np.abs(frame) - 0.05, 0.02)
    colour = blend(colour, linear(GOLD) * 0.28, rim)
    lamp = distance_to([(-0.15, 0.06), (0.15, 0.06), (0.2, 0.42), (0.07, 0.66), (-0.07, 0.66), (-0.2, 0.42)], x, y)
    colour = blend(colour, linear('#ffe2a0') * 1.0, inside(lamp, 0.02))
    ribs = inside(np.abs((np.abs(x) + 0.05) % 0.1 - 0.05) - 0.006, 0.01) * inside(lamp, 0.02)
    colour = blend(colour, linear('#c85a18') * 0.6, ribs)
    return colour, inside(frame - 0.05, 0.02)


def wall_picture():
    """Two walls side by side: one with a window, one with a lamp."""
    width = 2 * RADIUS * math.tan(math.pi / SIDES)
    x, y = grid(width, WALL, 512 / width)
    walls = []
    for opening, sill, lamp_light in ((window, 1.55, 0.0), (niche, 1.35, 1.0)):
        # The table's lamp lights the middle of every wall, its own lamp the bricks around.
        light = 0.10 + 0.34 * np.exp(-((x / 2.1) ** 2 + ((y - 1.5) / 1.5) ** 2))
        light = light + lamp_light * 0.5 * np.exp(-((x / 1.1) ** 2 + ((y - 2.0) / 1.0) ** 2))
        colour = bricks(x, y) * light[..., None] * np.array([1.5, 1.1, 0.85])
        panel = np.abs((x + width * 1.5) % (width / 6) - width / 12)
        boards = linear(WOOD) * (0.5 + 0.5 * smooth_step(width / 12, width / 12 - 0.05, panel))[..., None]
        boards = boards * (0.35 + 2.2 * light)[..., None]
        colour = np.where((y < 1.05)[..., None], boards, colour)
        for ledge, thick in ((1.05, 0.05), (0.1, 0.1), (WALL - 0.12, 0.12)):
            gilt = linear(GOLD) * 0.3 * (0.3 + 3 * light)[..., None]
            colour = blend(colour, gilt, inside(np.abs(y - ledge) - thick / 2, 0.02))
        colours, share = opening(x, y - sill)
        walls.append(blend(colour, colours, share))
    return jpeg(screen(np.concatenate(walls, 1)), 88)


def walls():
    half = RADIUS * math.tan(math.pi / SIDES)
    points, normals, places, triangles = [], [], [], []
    for side in range(SIDES):
        angle = 2 * math.pi * side / SIDES
        out, along = np.array([math.sin(angle), 0, math.cos(angle)]), np.array([math.cos(angle), 0, -math.sin(angle)])
        for across, height in ((-1, 0), (1, 0), (1, 1), (-1, 1)):
            points.append(out * RADIUS + along * half * across + np.array([0, WALL * height, 0]))
            normals.append(-out)
            places.append(((side % 2 + (1 - across) / 2) / 2, 1 - height))
        first = 4 * side
        triangles += [(first, first + 2, first + 1), (first, first + 3, first + 2)]
    return Surface(
        *map(np.array, (points, normals, triangles)),
        places=np.array(places),
        picture=wall_picture(),
        is_lit_already=True,
        material='walls',
    )


# ---------------------------------------------------------------- ceiling, floor
def dome_picture():
    """Vaults that cross in a star above the lamp."""
    x, y = grid(2, 2, 256)
    y = y - 1
    away, angle = np.hypot(x, y), np.arctan2(y, x)
    colour = bricks(x * 5.5, y * 5.5 + 20)
    ribs = np.full(x.shape, 1.0)
    for turn in np.arange(8) * math.pi / 4:
        for reach in (0.36, 0.74):
            ribs = np.minimum(ribs, np.abs(x * math.cos(turn) + y * math.sin(turn) - reach))
    light = 0.08 + 0.42 * np.exp(-((away / 0.45) ** 2)) + 0.05 * np.cos(angle * 8) * smooth_step(0.2, 0.9, away) * 0.4
    colour = colour * light[..., None] * np.array([1.5, 1.1, 0.85])
    colour = blend(colour, linear('#c98a4a') * (0.04 + light)[..., None], inside(ribs - 0.012, 0.012))
    return jpeg(screen(colour), 86)


def ceiling():
    """An eight-sided vault with curved sides."""
    rings, points, normals, places, triangles = 7, [], [], [], []
    corner = RADIUS / math.cos(math.pi / SIDES)
    for ring in range(rings):
        share = ring / (rings - 1)
        height = WALL + (TOP - WALL) * math.sqrt(1 - share**2)
        for side in range(SIDES):
            angle = 2 * math.pi * (side + 0.5) / SIDES
            x, z = math.sin(angle) * share, math.cos(angle) * share
            points.append((x * corner, height, z * corner))
            normals.append((0, -1, 0))
            places.append((0.5 + x / 2, 0.5 + z / 2))
    for ring in range(rings - 1):
        for side in range(SIDES):
            a, b = ring * SIDES + side, ring * SIDES + (side + 1) % SIDES
            triangles += [(a, b + SIDES, a + SIDES), (a, b, b + SIDES)]
    return Surface(
        *map(np.array, (points, normals, triangles)),
        places=np.array(places),
        picture=dome_picture(),
        is_lit_already=True,
        material='vault',
    )


def rings(away, colour, *bands):
    """Paints circles: radius, half of the width, colour."""
    for radius, half, tint in bands:
        colour = blend(colour, linear(tint), inside(np.abs(away - radius) - half, 0.012))
    return colour


def floor_picture():
    """Tiles, and a round carpet under the table."""
    x, y = grid(2 * RADIUS, 2 * RADIUS, 1024 / 2 / RADIUS)
    y = y - RADIUS
    away, angle = np.hypot(x, y), np.arctan2(y, x)
    tile = distance_to(star(8, 0.42, 0.32, 0), (x + 50) % 0.8 - 0.4, (y + 50) % 0.8 - 0.4)
    colour = blend(linear('#3a2a30'), linear('#6a4438'), inside(tile, 0.02))
    colour = blend(colour, linear('#241820'), inside(np.abs(tile) - 0.012, 0.012))
    carpet = linear('#8f1f2e') * np.ones((*x.shape, 1))
    petals = np.abs((angle * 16 / math.pi) % 2 - 1)
    carpet = blend(carpet, linear('#123f63'), inside(np.abs(away - 1.75) - 0.2, 0.012))
    carpet = blend(carpet, linear('#f0c070'), inside(np.abs(away - 1.75) - 0.13 * petals, 0.015))
    carpet = blend(carpet, linear('#b8303a'), inside(np.abs(away - 1.75) - 0.08 * petals + 0.01, 0.015))
    medal = distance_to(star(8, 1.25, 0.95, 22.5), x, y)
    carpet = blend(carpet, linear('#17656b'), inside(medal, 0.015))
    carpet = blend(carpet, linear('#f0c070'), inside(np.abs(medal) - 0.025, 0.012))
    carpet = rings(away, carpet, (1.99, 0.02, '#f0c070'), (1.51, 0.016, '#f0c070'), (2.08, 0.05, '#5a1220'))
    weave = 0.86 + 0.14 * noise(x, y, 18)
    carpet = carpet * weave[..., None]
    shade = 1 - 0.5 * smooth_step(2.13, 2.24, away) * smooth_step(2.4, 2.24, away)
    colour = np.where((away < 2.14)[..., None], carpet, colour * shade[..., None])
    return jpeg(screen(colour), 84)


def floor():
    points = np.array([(x * RADIUS, 0, z * RADIUS) for x, z in ((-1, -1), (-1, 1), (1, 1), (1, -1))])
    return Surface(
        points,
        np.tile([0.0, 1, 0], (4, 1)),
        np.array([(0, 1, 2), (0, 2, 3)]),
        places=(points[:, [0, 2]] / RADIUS + 1) / 2,
        picture=floor_picture(),
        roughness=0.9,
        material='floor',
    )


# ---------------------------------------------------------------- chair
UPRIGHT = np.array([[1, 0, 0], [0, 0, -1], [0, 1, 0]])


def chair():
    """Stands where a seated character needs it, who looks along z. Built with z upwards, so the back is at +y."""
    everything = dict(low=(-0.42, -0.1, -0.04), high=(0.42, 0.9, 1.5))
    back = prism(arch(0.62, 0.8, 0.5), 0.075, 0.03).turn(x=90).at(0, 0.725, 0.45)
    pillow = prism(arch(0.44, 0.57, 0.5), 0.05, 0.024).turn(x=90).at(0, 0.69, 0.54)
    seat = box(0.58, 0.42, 0.07, 0.03).at(0, 0.49, 0.485)
    cushion = box(0.5, 0.38, 0.06, 0.028).at(0, 0.47, 0.50)
    legs = capsule((0.245, 0.33, 0.0), (0.235, 0.33, 0.47), 0.03, 0.034).mirror()
    hind = capsule((0.255, 0.74, 0.0), (0.24, 0.70, 0.5), 0.03, 0.036).mirror()
    feet = capsule((0.2, 0.1, 0.0), (0.2, 0.1, 0.22), 0.026).mirror()
    step = melt(box(0.5, 0.17, 0.05, 0.022).at(0, 0.085, 0.235), feet, 0.02)
    return [
        Part(melt(back, seat, legs, hind, 0.02), colour='#8a4a2e', step=0.046, **everything),
        Part(pillow, colour='#12898f', step=0.046, **everything),
        Part(cushion, colour='#12898f', step=0.046, **everything),
        Part(step, colour='#8a4a2e', step=0.046, **everything),
    ]


# ---------------------------------------------------------------- table
TABLE = 0.9
HEIGHT = 0.746
"""The game lifts the table by 0.044."""


def table_picture():
    """Felt with a star, in a wooden rim."""
    x, y = grid(2 * TABLE, 2 * TABLE, 512 / 2 / TABLE)
    y = y - TABLE
    away, angle = np.hypot(x, y), np.arctan2(y, x)
    felt = linear('#14625f') * (0.82 + 0.18 * noise(x, y, 40))[..., None]
    for size, phase in ((0.64, 0), (0.40, 22.5)):
        line = distance_to(star(8, size, size * 0.765, phase), x, y)
        felt = blend(felt, linear('#e8b64c'), inside(np.abs(line) - 0.006, 0.006))
        felt = blend(felt, felt * 0.72, inside(line, 0.01) * 0.8)
    grain = noise(angle * 3, away * 9, 6, 2)
    wood = blend(linear('#6b3320'), linear('#a3562e'), grain)
    colour = np.where((away > 0.765)[..., None], wood, felt)
    colour = blend(colour, linear('#e8b64c'), inside(np.abs(away - 0.765) - 0.009, 0.006))
    studs = np.hypot((angle * 16 / math.pi % 2 - 1) * 0.83 * math.pi / 16, away - 0.83)
    colour = blend(colour, linear('#ffd77a'), inside(studs - 0.012, 0.006))
    return jpeg(screen(colour), 90)


def turned(profile, segments):
    """(radius, height) points around the vertical axis, each with its normal (out, up)."""
    angles = np.arange(segments + 1) * 2 * math.pi / segments
    sin, cos = np.sin(angles), np.cos(angles)
    ring = lambda out, up: np.stack([out * sin, np.full(len(angles), up), out * cos], 1)
    points = [ring(radius, height) for radius, height, _, _ in profile]
    normals = [ring(out, up) for _, _, out, up in profile]
    triangles, row = [], len(angles)
    for number in range(len(profile) - 1):
        for i in range(segments):
            a, b = number * row + i, (number + 1) * row + i
            triangles += [(a, b, b + 1), (a, b + 1, a + 1)]
    return np.concatenate(points), np.concatenate(normals), np.array(triangles)


def table_top():
    edge = 0.02
    profile = [(0, HEIGHT, 0, 1), (TABLE - edge, HEIGHT, 0, 1), (TABLE - edge * 0.3, HEIGHT - edge * 0.3, 0.7, 0.7)]
    profile += [(TABLE, HEIGHT - edge, 1, 0), (TABLE, HEIGHT - 0.05, 1, 0), (TABLE - 0.04, HEIGHT - 0.075, 0.4, -0.9)]
    profile += [(0.1, HEIGHT - 0.075, 0, -1)]
    points, normals, triangles = turned(profile, 56)
    places = 0.5 + points[:, [0, 2]] / TABLE * 0.498
    return Surface(
        points, normals, triangles, places=places, picture=table_picture(), roughness=0.85, material='table'
    )


def table_leg():
    foot = [(0, 0), (0.36, 0), (0.34, 0.05), (0.12, 0.12), (0.08, 0.3)]
    head = [(0.13, 0.42), (0.09, 0.55), (0.2, 0.68), (0, 0.68)]
    return [Part(lathe(foot + head, 0.03), (-0.42, -0.42, -0.05), (0.42, 0.42, 0.75), '#8a4a2e', 0.045)]


def main(out):
    place = (UPRIGHT, np.zeros(3))
    seat = toy_model.toy(chair(), place, (0, 0, 1), 0.2)
    leg = toy_model.toy(table_leg(), place, (0, 0, 1), 0.15)
    for part in (seat, leg):
        part.roughness = 0.85
    toy_model.write(
        f'{out}/room.glb', {'Walls': walls(), 'Ceiling': ceiling(), 'Chair_ArenaRoom': seat, 'Floor': floor()}
    )
    toy_model.write(f'{out}/table.glb', {'TableTop': table_top(), 'TableLeg': leg})
