"""Football pitches seen straight from above. One unit is a hundred pixels of the full picture (1080 x 2400).
blender -b -P art/run.py -- games/pitches.py OUT [default | urban-asphalt | frost-ice | glass-over-city |
sandy-beach]
"""

import numpy as np
from games import pitch_scenery as scenery
from studio import materials, scene
from studio.materials import linear
from studio.meshes import height_field, mesh, rounded_box
from studio.objects import place
from studio.outlines import star
from studio.patterns import blend, noise, smooth_step
from studio.shapes import box, common, ellipsoid, lathe, melt, prism, sphere

# Must match the dimensions of the game's physics (src/rules/football/pitch.ts).
RIGHT, TOP = 4.865, 7.15
GOAL, CORNER, WALL = 1.40, 0.60, 0.40


def mixed(a, b, share):
    return blend(linear(a), linear(b), share)


def rosette(x, y, size):
    """Signed distance to an eight-pointed star around the centre."""
    square = np.maximum(np.abs(x), np.abs(y))
    diamond = (np.abs(x) + np.abs(y)) / 2**0.5
    return np.minimum(square, diamond) - size


def lawn(x, y):
    """Mown in stripes, with a star in the middle."""
    stripes = smooth_step(0.47, 0.53, np.abs(((y + TOP) / (2 * TOP) * 12) % 2 - 1))
    middle = 1 - smooth_step(-0.02, 0.02, rosette(x, y, 0.95))
    stripes = np.where(np.hypot(x, y) < 1.45, middle, stripes)
    rough = noise(x, y * 0.6, 9, 3) * 0.5 + noise(x, y, 2.2, 4) * 0.5
    return mixed('#3f9c50', '#5fbb55', stripes) * (0.94 + 0.12 * rough)[:, None]


def asphalt(x, y):
    """A painted street court."""
    rough = noise(x, y, 14, 2) * 0.6 + noise(x, y, 1.2, 5) * 0.4
    colour = mixed('#4c5f9e', '#5a6eb0', rough)
    sides = smooth_step(-0.02, 0.02, np.abs(y) - 3.6 - 0.9 * np.cos(x * np.pi / RIGHT / 2))
    colour = blend(colour, linear('#3aa6b4') * (0.92 + 0.16 * rough)[:, None], sides)
    ring = 1 - smooth_step(1.41, 1.45, np.hypot(x, y))
    colour = blend(colour, linear('#ff7a5c'), ring * 0.9)
    return blend(colour, linear('#ffb35c'), (1 - smooth_step(-0.02, 0.02, rosette(x, y, 0.95))) * 0.9)


def ice(x, y):
    cloud = noise(x, y, 0.9, 3) * 0.6 + noise(x, y, 3, 7) * 0.4
    scratch = np.abs(noise(x * 1.2 + y * 0.5, y * 0.35, 2.2, 9) - 0.5) < 0.012
    star = 1 - smooth_step(-0.02, 0.02, rosette(x, y, 0.95))
    return blend(mixed('#8ed4f5', '#d3f3ff', cloud) + scratch[:, None] * 0.16, linear('#ffffff'), star * 0.45)


def glass(x, y):
    """Lit streets far below a glass floor of large panes."""
    column, row = np.floor(x * 0.9 + 0.5), np.floor(y * 0.7 + 0.5)
    block_x, block_y = np.abs((x * 0.9 + 0.5) % 1 - 0.5), np.abs((y * 0.7 + 0.5) % 1 - 0.5)
    street = np.maximum(smooth_step(0.4, 0.5, block_x), smooth_step(0.42, 0.5, block_y))
    roof = smooth_step(0.28, 0.3, np.maximum(block_x, block_y))
    colour = mixed('#262c7c', '#36409c', noise(column, row, 1.37, 4))
    colour = blend(colour * 1.25, colour, roof)
    colour = blend(colour, linear('#c470c8'), street * 0.36)
    shine = 1 - smooth_step(0.2, 0.9, np.abs((x + y + 50) % 4.8 - 2.4))
    seam = smooth_step(0.975, 0.985, np.maximum(np.abs(x / RIGHT * 2 % 2 - 1), np.abs(y / TOP * 3 % 2 - 1)))
    return colour + shine[:, None] * linear('#7ac8ff') * 0.13 + seam[:, None] * linear('#8fd8ff') * 0.12


def sand(x, y):
    ripples = 0.5 + 0.5 * np.sin(y * 9 + 5 * noise(x, y, 0.8, 4) + noise(x, y, 3, 6) * 2)
    colour = mixed('#dfa862', '#f0c582', ripples * 0.5 + noise(x, y, 12, 2) * 0.5)
    return blend(colour, linear('#ffe3ae'), (1 - smooth_step(-0.02, 0.02, rosette(x, y, 0.95))) * 0.5)


def tiles(dark, light):
    """A lattice of eight-pointed stars, with little contrast so that labels are readable."""

    def paint(x, y):
        d = rosette((x + 0.6) % 1.2 - 0.6, (y + 0.6) % 1.2 - 0.6, 0)
        shape = (1 - smooth_step(0.36, 0.38, d)) - (1 - smooth_step(0.27, 0.29, d)) * 0.8
        return mixed(dark, light, shape)

    return paint


def snow(x, y):
    return mixed('#a9d0f2', '#d8ecff', noise(x, y, 0.7, 3))


def shore(x, y):
    """Sand that runs into the sea behind the stands."""
    sea = np.abs(y) - 11.25 - 0.12 * np.sin(x * 1.7) - 0.06 * np.sin(x * 4.1 + 1)
    foam = np.exp(-((sea / 0.07) ** 2)) + 0.6 * np.exp(-(((sea - 0.3) / 0.05) ** 2))
    colour = blend(
        mixed('#e2ae6a', '#efc486', noise(x, y, 3, 5)), linear('#c98f52'), smooth_step(-0.35, -0.05, sea) * 0.7
    )
    colour = blend(colour, mixed('#2cc4d4', '#1592b4', smooth_step(0, 0.9, sea)), smooth_step(-0.04, 0.04, sea))
    return blend(colour, linear('#ffffff'), np.clip(foam, 0, 1))


PITCHES = {  # surface, lines, wall, corner, ground outside, what stands on it
    'default': (
        lawn,
        '#f6fff0',
        ('#3d8fe0', '#1f4fa0'),
        ('#1fc4d8', '#0f7fb8'),
        tiles('#1d4480', '#24569a'),
        scenery.garden,
    ),
    'urban-asphalt': (
        asphalt,
        '#ffffff',
        ('#ffb52e', '#d9661c'),
        ('#ff6a5f', '#c2304f'),
        tiles('#6a74a4', '#7b85b6'),
        scenery.street,
    ),
    'frost-ice': (ice, '#2f7fe0', ('#5aa8f0', '#2f6fc0'), ('#f2faff', '#8db8e8'), snow, scenery.snowfield),
    'glass-over-city': (
        glass,
        '#7ff4ff',
        ('#7a52e0', '#3a2390'),
        ('#ff5fb8', '#a82a8a'),
        tiles('#15164a', '#20235e'),
        scenery.skyline,
    ),
    'sandy-beach': (sand, '#fffdf0', ('#22bccb', '#0f86a6'), ('#ff7a5c', '#c9483f'), shore, scenery.beach),
}


def marking(x, y):
    """1 on a painted line."""
    line = lambda distance: 1 - smooth_step(0.036, 0.054, np.abs(distance))
    area = lambda half, deep: np.maximum(np.abs(x) - half, (TOP - np.abs(y)) - deep)
    r = np.hypot(x, y)
    spot = np.hypot(x, TOP - np.abs(y) - 1.25)
    lines = [
        line(y),
        line(r - 1.45),
        1 - smooth_step(0.10, 0.12, r),
        line(area(2.45, 1.75)),
        line(area(1.62, 0.72)),
        1 - smooth_step(0.07, 0.09, spot),
        line(spot - 1.05) * (TOP - np.abs(y) > 1.75),
        line(np.abs(y) - TOP) * (np.abs(x) < GOAL + 0.1),
    ]
    return np.max(lines, 0) * (np.abs(y) < TOP + 0.06)


def bar(x0, x1, y0, y1, high, material, edge=0.09):
    place(
        rounded_box(x1 - x0, y1 - y0, high + 0.3, edge, material=material),
        (x0 + x1) / 2,
        (y0 + y1) / 2,
        high / 2 - 0.15,
    )


def walls(wall, ridge):
    for s in (1, -1):
        side = sorted((s * RIGHT, s * (RIGHT + WALL)))
        bar(*side, -TOP - WALL, TOP + WALL, 0.42, wall)
        bar(
            *sorted((s * (RIGHT + 0.03), s * (RIGHT + 0.10))),
            -TOP + CORNER - 0.05,
            TOP - CORNER + 0.05,
            0.455,
            ridge,
            0.03,
        )
        for u in (1, -1):
            end = sorted((u * TOP, u * (TOP + WALL)))
            bar(*sorted((s * GOAL, s * (RIGHT + WALL))), *end, 0.42, wall)
            bar(
                *sorted((s * (GOAL + 0.05), s * (RIGHT - CORNER + 0.05))),
                *sorted((u * (TOP + 0.03), u * (TOP + 0.10))),
                0.455,
                ridge,
                0.03,
            )


def corners(colour, ridge, deep):
    """Solid quarter discs in the corners of the pitch."""
    for s in (1, -1):
        for u in (1, -1):
            for radius, high, material, edge in (
                (CORNER, 0.45, colour, 0.08),
                (CORNER * 0.82, 0.475, ridge, 0.03),
                (CORNER * 0.72, 0.495, deep, 0.03),
            ):
                over = WALL - (CORNER - radius) * 0.6
                size = radius + over
                drum = lathe([(0, -0.1), (radius, -0.1), (radius, high), (0, high)], [0, 0, edge, 0])
                quarter = common(
                    drum, box(size * 2, size * 2, 2, 0.14).at(s * (over - size), u * (over - size), 0), 0.05
                )
                place(mesh(quarter, 'corner', cells=100, material=material), s * RIGHT, u * TOP)
            place(
                mesh(prism(star(8, 0.2, 0.15), 0.1, 0.025), 'star', cells=60, material=materials.gold()),
                s * (RIGHT - 0.12),
                u * (TOP - 0.12),
                0.52,
            )


def pitch(kind, fine=0.02):
    surface, lines, wall, corner, ground, surroundings = PITCHES[kind]

    def field(x, y):
        colour = surface(x, y)
        colour = blend(colour, linear(lines), marking(x, y) * 0.92)
        return np.zeros(x.shape), np.where((np.abs(y) > TOP + 0.04)[:, None], colour * 0.72, colour)

    painted = dict(paint=True, rough=0.75, coat=0, glow=0.05)
    height_field(
        field, -RIGHT - 0.1, RIGHT + 0.1, -TOP - 0.8, TOP + 0.8, fine, materials.toy('#7fd06a', **painted), 'field'
    )
    height_field(
        lambda x, y: (np.full(x.shape, -0.08), ground(x, y) * (1 - 0.45 * smooth_step(9.6, 12, np.abs(y)))[:, None]),
        -5.5,
        5.5,
        -12.1,
        12.1,
        0.03,
        materials.toy('#2b5fa8', **painted),
        'outside',
    )
    ridge, deep = materials.toy('#eaf6ff', '#b9d2f5', rough=0.3, coat=0.5), materials.toy(wall[1], None, rough=0.35)
    walls(materials.toy(*wall, rough=0.3, coat=0.5), ridge)
    corners(materials.toy(*corner, rough=0.25, coat=0.6), ridge, deep)
    surroundings()


def picture(kind, path, width=1080):
    scene.begin(110)
    pitch(kind)
    scene.lights(center=(0, 0, 0), radius=7, soft=0.35, fill=0.95, rim=0.3, above=True)
    scene.camera(pitch=90, parallel=True, look=(0.005, 0.01, 0), scale=24)
    scene.shoot(path, (width, width * 20 // 9))


def main(out, *kinds):
    for kind in kinds or PITCHES:
        picture(kind, f'{out}/pitch-{kind}.png')
