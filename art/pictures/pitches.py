"""Football pitches seen straight from above. One unit is a hundred pixels of the full picture (1080 x 2400).
    blender -b --python-exit-code 1 -P pitches.py -- OUT [default | urban-asphalt | frost-ice | glass-over-city | sandy-beach]"""
import os, sys; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import random
import numpy as np
import studio as st
from castle import twin
from land import noise, step
from mathutils import Matrix
from parts import place
from sdf import *

# The physics uses the same measures.
RIGHT, TOP = 4.865, 7.15
GOAL, CORNER, WALL = 1.40, .72, .40
SHOP_WIDTH = 300


def linear(colour):
    return np.array(st.rgb(colour), np.float32)


def mixed(a, b, share):
    return linear(a) + (linear(b) - linear(a)) * share[:, None]


def lawn(x, y):
    stripes = step(np.abs(((y + TOP) / (2 * TOP) * 12) % 2 - 1), .47, .53)
    rough = noise(x, y * .6, 9, 3) * .5 + noise(x, y, 2.2, 4) * .5
    return mixed('#459c55', '#5cb45a', stripes) * (.93 + .14 * rough)[:, None]


def asphalt(x, y):
    """Painted street court: a coral ring on grey-blue ground."""
    rough = noise(x, y, 14, 2) * .6 + noise(x, y, 1.2, 5) * .4
    colour = mixed('#5c6a9a', '#6d7cae', rough)
    ring = 1 - step(np.hypot(x, y), 1.45, 1.49)
    ends = step(np.abs(y), TOP - 1.79, TOP - 1.75) * (np.abs(x) < 2.45)
    paint = np.maximum(ring, ends)[:, None] * .85
    return colour + (linear('#f0685a') - colour) * paint


def ice(x, y):
    cloud = noise(x, y, .9, 3) * .6 + noise(x, y, 3, 7) * .4
    scratch = np.abs(noise(x * 1.2 + y * .5, y * .35, 2.2, 9) - .5) < .012
    return mixed('#8ed4f5', '#d3f3ff', cloud) + scratch[:, None] * .16


def glass(x, y):
    """Lit streets far below a glass floor."""
    block_x, block_y = np.abs((x * 1.05 + .5) % 1 - .5), np.abs((y * .8 + .5) % 1 - .5)
    street = np.maximum(1 - step(block_x, .05, .08), 1 - step(block_y, .04, .07))
    windows = (np.sin(x * 44) > .25) & (np.sin(y * 37) > .35) & (noise(np.floor(x * 7), np.floor(y * 5.9), .73, 8) > .50)
    colour = mixed('#232a72', '#33429c', noise(np.floor(x * 1.05 + .5), np.floor(y * .8 + .5), 1.37, 4))
    colour = np.where((windows & (street < .1))[:, None], linear('#ffb85c') * .55, colour)
    colour = colour + (linear('#ff9a5c') - colour) * (street * .30)[:, None]
    pane = 1 - step(np.abs((x + y + 50) % 3.4 - 1.7), .2, .9)
    return colour + pane[:, None] * linear('#7ac8ff') * .14


def sand(x, y):
    ripples = .5 + .5 * np.sin(y * 9 + 5 * noise(x, y, .8, 4) + noise(x, y, 3, 6) * 2)
    return mixed('#dba25a', '#efc27c', ripples * .5 + noise(x, y, 12, 2) * .5)


PITCHES = {   # surface, lines, wall, corner, ground outside (dark, light)
    'default': (lawn, '#f6fff0', ('#3d8fe0', '#1f4fa0'), ('#1fc4d8', '#0f7fb8'), ('#1d4480', '#24569a')),
    'urban-asphalt': (asphalt, '#ffffff', ('#ffb52e', '#d9661c'), ('#ff6a5f', '#c2304f'), ('#39406e', '#454e84')),
    'frost-ice': (ice, '#2f7fe0', ('#f2faff', '#8db8e8'), ('#3aa2fa', '#1f5fc0'), ('#2f6fb0', '#4a90cc')),
    'glass-over-city': (glass, '#7ff4ff', ('#7a52e0', '#3a2390'), ('#ff5fb8', '#a82a8a'), ('#15164a', '#20235e')),
    'sandy-beach': (sand, '#fffdf0', ('#ff8a5c', '#c9483f'), ('#19c0c4', '#0c86a0'), ('#1592b4', '#2ab4cc')),
}


def marking(x, y):
    """1 on a painted line: centre line, circle, two boxes before each goal, goal lines."""
    line = lambda distance: 1 - step(np.abs(distance), .036, .054)
    area = lambda half, deep: np.maximum(np.abs(x) - half, (TOP - np.abs(y)) - deep)
    r = np.hypot(x, y)
    lines = [line(y), line(r - 1.45), 1 - step(r, .10, .12), line(area(2.45, 1.75)), line(area(1.62, .72)),
             line(np.abs(y) - TOP) * (np.abs(x) < GOAL + .1)]
    return np.max(lines, 0) * (np.abs(y) < TOP + .06)


def outside(x, y, dark, light):
    """Tiles with a lattice of eight-pointed stars, calm enough for labels."""
    u, v = (x + .6) % 1.2 - .6, (y + .6) % 1.2 - .6
    d = np.minimum(np.maximum(np.abs(u), np.abs(v)), (np.abs(u) + np.abs(v)) / 1.4142)
    shape = (1 - step(d, .36, .38)) - (1 - step(d, .27, .29)) * .8
    return mixed(dark, light, shape) * (1 - .45 * step(np.abs(y), 8.2, 11.5))[:, None]


def bar(x0, x1, y0, y1, high, mat, edge=.09):
    place(rbox(x1 - x0, y1 - y0, high + .3, edge, mat=mat), (x0 + x1) / 2, (y0 + y1) / 2, high / 2 - .15)


def walls(wall, ridge):
    for s in (1, -1):
        side = sorted((s * RIGHT, s * (RIGHT + WALL)))
        bar(*side, -TOP - WALL, TOP + WALL, .42, wall)
        bar(*sorted((s * (RIGHT + .03), s * (RIGHT + .10))), -TOP + CORNER - .05, TOP - CORNER + .05, .455, ridge, .03)
        for u in (1, -1):
            end = sorted((u * TOP, u * (TOP + WALL)))
            bar(*sorted((s * GOAL, s * (RIGHT + WALL))), *end, .42, wall)
            bar(*sorted((s * (GOAL + .05), s * (RIGHT - CORNER + .05))), *sorted((u * (TOP + .03), u * (TOP + .10))), .455, ridge, .03)


def corners(colour, ridge, deep):
    """Solid quarter discs that bulge into the play."""
    for s in (1, -1):
        for u in (1, -1):
            for radius, high, mat, edge in ((CORNER, .45, colour, .08), (CORNER * .82, .475, ridge, .03), (CORNER * .72, .495, deep, .03)):
                over = WALL - (CORNER - radius) * .6
                size = radius + over
                drum = lathe([(0, -.1), (radius, -.1), (radius, high), (0, high)], [0, 0, edge, 0])
                quarter = common(drum, box(size * 2, size * 2, 2, .14).at(s * (over - size), u * (over - size), 0), .05)
                place(mesh(quarter, 'corner', n=100, mat=mat), s * RIGHT, u * TOP)
            place(mesh(prism(star(8, .2, .15), .1, .025), 'star', n=60, mat=st.gold()), s * (RIGHT - .12), u * (TOP - .12), .52)


def spectators(deep):
    """Little pawns in two stands behind the goals."""
    dice = random.Random(3)
    colours = (('#ff6a5f', '#c2304f'), ('#ffc93a', '#ee8a1e'), ('#35c9dc', '#1377b4'), ('#6ecb5a', '#2a9160'), ('#f4efff', '#b9b0de'), ('#5a86f0', '#2e48a8'))
    figure = melt(ellipsoid(.19, .13, .12), sphere(.125).at(0, 0, .17), .02)
    fans = [mesh(figure, 'fan', n=30, mat=st.toy(*c, rough=.35, coat=.4)) for c in colours]
    for fan in fans:
        fan.hide_render = True
    for u in (1, -1):
        for row in range(3):
            y, high = u * (TOP + 1.22 + row * .46), .06 + .07 * row
            bar(-4.75, 4.75, y - .17, y + .17, high, deep, .05)
            for i in range(21):
                if dice.random() < .86:
                    twin(dice.choice(fans)).matrix_world = Matrix.Translation((-4.5 + i * .45 + dice.uniform(-.04, .04), y, high + .11))


def pitch(kind, fine=.02):
    surface, lines, wall, corner, ground = PITCHES[kind]

    def field(x, y):
        colour = surface(x, y)
        colour = colour + (linear(lines) - colour) * (marking(x, y) * .92)[:, None]
        return np.zeros(x.shape), np.where((np.abs(y) > TOP + .04)[:, None], colour * .72, colour)
    painted = dict(paint=True, rough=.75, coat=0, glow=.05)
    land(field, -RIGHT - .1, RIGHT + .1, -TOP - .8, TOP + .8, fine, st.toy('#7fd06a', **painted), 'field')
    land(lambda x, y: (np.full(x.shape, -.08), outside(x, y, *ground)), -5.5, 5.5, -12.1, 12.1, .03, st.toy('#2b5fa8', **painted), 'outside')
    ridge, deep = st.toy('#eaf6ff', '#b9d2f5', rough=.3, coat=.5), st.toy(wall[1], None, rough=.35)
    walls(st.toy(*wall, rough=.3, coat=.5), ridge)
    corners(st.toy(*corner, rough=.25, coat=.6), ridge, deep)
    spectators(deep)


def picture(kind, path, width=SHOP_WIDTH):
    st.begin(110)
    pitch(kind)
    st.lights(center=(0, 0, 0), radius=7, soft=.35, fill=.95, rim=.3, above=True)
    st.camera(pitch=90, ortho=True, look=(0, 0, 0), scale=24)
    st.shoot(path, (width, round(width * 20 / 9)), ss=2)


if __name__ == '__main__':
    out, *kinds = sys.argv[sys.argv.index('--') + 1:]
    for kind in kinds or PITCHES:
        picture(kind, f'{out}/pitch-{kind}.png')
