"""The boards of all chess skins, painted as a lit relief: 8 x 8 squares of exactly 128 pixels."""

import numpy as np
from studio import finishing, materials
from studio.patterns import blend, grid_noise, smooth_step

SQUARE, SIDE = 128, 1024
LIGHT = np.array([-0.42, -0.50, 0.76])


def colours(*names):
    return [np.array(materials.rgb(c)) for c in names]


def noise(x, y, cells, seed):
    """Smooth noise from 0 to 1, `cells` waves over the board."""
    return grid_noise(x * cells / SIDE, y * cells / SIDE, np.random.RandomState(seed).rand(96, 96))


def layered(x, y, cells, seed):
    return (
        sum(
            noise(x * 0.8 + y * 0.6 + 900, y * 0.8 - x * 0.6 + 900, cells * 2**k, seed + k) / 2 ** (k + 1)
            for k in range(4)
        )
        / 0.9375
    )


class Board:
    """Position data of every pixel that the painters use."""

    def __init__(self, detail, first, count):
        across = (np.arange(SQUARE * count * detail) + 0.5) / detail
        self.x, self.y = np.meshgrid(across + first[0] * SQUARE, across + first[1] * SQUARE)
        self.column, self.row = (self.x // SQUARE).astype(int), (self.y // SQUARE).astype(int)
        self.u, self.v = self.x % SQUARE - SQUARE / 2, self.y % SQUARE - SQUARE / 2
        self.edge = SQUARE / 2 - np.maximum(abs(self.u), abs(self.v))
        self.light = (self.column + self.row) % 2 == 0  # the bottom right square is light
        self.number = self.column * 8 + self.row

    def base(self, light, dark):
        return np.where(self.light[..., None], light, dark)

    def pillow(self, width=7, depth=3.0):
        """Height of softly rounded squares."""
        return depth * np.sqrt(np.clip(1 - (1 - np.clip(self.edge / width, 0, 1)) ** 2, 0, 1))

    def star(self, size):
        """Distance to the edge of an eight-pointed star in the centre of each square."""
        a = np.maximum(abs(self.u), abs(self.v))
        b = (abs(self.u) + abs(self.v)) * 0.7071
        return np.minimum(a, b) - size


def planks(b, seed):
    """Wood grain: every square has its own grain, rotated on dark ones."""
    along, across = np.where(b.light, b.x, b.y), np.where(b.light, b.y, b.x)
    shift = b.number * 37.7
    wave = layered(along * 0.16 + shift, across * 1.6 + shift, 15, seed)
    return 0.5 + 0.5 * np.sin(wave * 26 + across * 0.02)


def textured(b):
    light, dark, pale, deep = colours('#f7e3bf', '#58aabb', '#e8c893', '#3f8ea6')
    grain = planks(b, 3) * 0.34
    colour = np.where(b.light[..., None], blend(light, pale, grain), blend(dark, deep, grain))
    ring = np.exp(-((b.star(30) / 1.6) ** 2))
    return blend(colour, np.where(b.light[..., None], pale, deep), ring * 0.5), b.pillow() - ring * 0.5


def classic(b):
    light, dark, pale, deep = colours('#f2cf98', '#a2643f', '#dfae70', '#7f4732')
    grain = planks(b, 9) * 0.6
    return np.where(b.light[..., None], blend(light, pale, grain), blend(dark, deep, grain)), b.pillow(5, 2.4)


def marble(b):
    light, dark, grey, gold = colours('#f8f5fb', '#4f9c8b', '#b9b3d4', '#ffe2a0')
    shift = b.number * 71.3
    bend = layered(b.x + shift, b.y - shift, 9, 5) * 150
    vein = abs(layered(b.x + bend + shift, b.y + bend * 0.6, 7, 11) - 0.5)
    cloud = layered(b.x - shift, b.y + shift, 12, 21)
    colour = b.base(light, dark) * (0.88 + 0.2 * cloud)[..., None]
    line = (1 - smooth_step(0.004, 0.035, vein)) * 0.62
    return np.where(
        b.light[..., None], blend(colour, grey, line), blend(colour, gold, (1 - smooth_step(0.002, 0.014, vein)) * 0.6)
    ), b.pillow(6, 2.6)


def grass(b):
    light, dark, sun, petal, heart = colours('#a9d957', '#62b046', '#e3f48a', '#fffdf2', '#ffc62e')
    blades = layered(b.x * 1.6, b.y * 0.55, 90, 4)
    patch = layered(b.x, b.y, 10, 8)
    colour = b.base(light, dark) * (0.80 + 0.26 * blades + 0.16 * patch)[..., None]
    colour = blend(colour, sun, smooth_step(0.66, 0.85, blades) * 0.25)
    height = b.pillow(9, 3) + blades * 2.2
    dice = np.random.RandomState(6)
    for _ in range(26):  # daisies in the corners, beside the pieces
        x, y = (dice.randint(0, 8, 2) + dice.choice([0.16, 0.84], 2)) * SQUARE
        turn, size = dice.uniform(0, 6), dice.uniform(6, 8.5)
        dx, dy = b.x - x, b.y - y
        r, angle = np.hypot(dx, dy), np.arctan2(dy, dx)
        flower = 1 - smooth_step(-0.8, 0.8, r - size * (0.72 + 0.28 * np.cos(angle * 7 + turn)))
        colour = blend(colour, petal, flower)
        colour = blend(colour, heart, 1 - smooth_step(size * 0.32, size * 0.32 + 1.2, r))
        height = height * (1 - flower) + flower * (4 + np.cos(np.clip(r / size, 0, 1) * 1.5) * 2)
    return colour, height


def pixel(b):
    """Pixel art: sixteen pixels a square, four shades for each colour."""
    light, dark = (
        colours('#cfd8ff', '#dbe2ff', '#c2ccfa', '#eef2ff'),
        colours('#5a55b8', '#625dc2', '#524dac', '#7a74d8'),
    )
    i, j = (b.x // 8).astype(int), (b.y // 8).astype(int)
    shade = np.random.RandomState(2).choice([0, 0, 0, 0, 0, 0, 0, 1, 1, 2], (128, 128))
    rim_light, rim_dark = ((i % 16 == 0) | (j % 16 == 0)), ((i % 16 == 15) | (j % 16 == 15))
    shade = np.where(rim_dark, 2, np.where(rim_light, 3, shade[j, i]))
    return np.where(b.light[..., None], np.array(light)[shade], np.array(dark)[shade]), np.zeros_like(b.x)


def red_stone(b):
    light, dark, crack = colours('#f2bd90', '#b9523f', '#6e2433')
    shift = b.number * 53.1
    rough = layered(b.x + shift, b.y + shift, 34, 7)
    layers = 0.5 + 0.5 * np.sin(layered(b.x * 0.35 + shift, b.y * 1.1 + shift, 8, 15) * 30)
    colour = b.base(light, dark) * (0.82 + 0.16 * rough + 0.14 * layers)[..., None]
    split = abs(layered(b.x + shift * 3, b.y - shift, 6, 31) - 0.5)
    line = (1 - smooth_step(0.003, 0.012, split)) * smooth_step(0.58, 0.62, layered(b.x, b.y, 5, 40))
    chipped = np.clip(b.edge - (1 - rough) * 5 + 1.5, 0, None)
    round_ = np.sqrt(np.clip(1 - (1 - np.clip(chipped / 8, 0, 1)) ** 2, 0, 1))
    return blend(
        blend(colour, crack, line * 0.55), crack, (1 - smooth_step(0, 2, chipped)) * 0.6
    ), 4 * round_ + rough * 3 - line * 2


BOARDS = {
    'textured': textured,
    'classic': classic,
    'marble': marble,
    'grass': grass,
    'pixel': pixel,
    'red-stone': red_stone,
}


def paint(skin, first=(0, 0), count=8, size=SQUARE):
    """Squares of the board as sRGB values: `count` in both directions from the first (column, row), each `size` pixels
    wide."""
    detail = 2 * size // SQUARE
    board = Board(detail, first, count)
    colour, height = BOARDS[skin](board)
    down, right = np.gradient(height * detail)
    normal = np.stack([-right, -down, np.ones_like(right)], 2)
    normal /= np.linalg.norm(normal, axis=2, keepdims=True)
    lit = 0.42 + 0.58 * np.clip(normal @ LIGHT, 0, None) / LIGHT[2]
    gloss = (
        0
        if skin in ('grass', 'pixel', 'red-stone')
        else np.clip(normal @ np.array([-0.30, -0.36, 0.883]), 0, 1) ** 60 * 0.10
    )
    screen = finishing.tone(colour * lit[..., None] + np.asarray(gloss)[..., None], saturation=1.0)
    side = count * size
    small = screen.reshape(side, 2, side, 2, 3).mean((1, 3))
    return np.concatenate([small, np.ones((side, side, 1))], 2).astype(np.float32)
