"""Board, die faces and pawns of ludo.
    blender -b -P art/run.py -- games/ludo.py OUT [board] [dice] [tokens]

One unit is 100 units of the board's drawing, whose places (`src/features/game/ludo/geometry.ts`) are repeated here.
What the game tints in a player's colour is left white: yards, home columns and first squares."""

import numpy as np
from covers.board_games import PIPS, pawn
from studio import finishing, materials, scene
from studio.meshes import height_field
from studio.objects import group, pose

HALF = 3.56  # of the picture; the drawing's own box ends at 3.44
QUARTER = [(0, 257), (48, 257), (48, 214), (54, 171), (70, 130), (95, 95), (130, 70), (171, 54), (214, 48), (257, 48)]


def turned_all_round(places):
    """The same places in all four quarters, in hundredths."""
    return np.array([p for x, y in places for p in ((x, y), (y, -x), (-x, -y), (-y, x))], np.float32) / 100


TRACK = turned_all_round(QUARTER)
HOME = turned_all_round([(0, 214), (0, 171), (0, 128), (0, 85)])
YARDS = turned_all_round([(209, 209)])
SLOTS = turned_all_round([(213.3, 127.1), (169.2, 137.3), (137.3, 169.2), (127.1, 213.3)])
TIPS = turned_all_round([(0, 312)])


def nearest(x, y, places):
    away = np.full_like(x, 99)
    for px, py in places:
        away = np.minimum(away, np.hypot(x - px, y - py))
    return away


def step(low, high, value):
    share = np.clip((value - low) / (high - low), 0, 1)
    return share * share * (3 - 2 * share)


def dish(away, radius, depth):
    """A round hollow with a soft lip; `away` is the distance from its middle."""
    inside = np.clip(away / (radius * 0.94), 0, 1)
    lip = 0.026 * np.exp(-(((away - radius * 1.02) / 0.028) ** 2))
    return np.where(inside < 1, -depth * (1 - inside**4), 0) + lip


def rim_distance(x, y, corner=1.47):
    """To the board's edge, negative inside. The corners are round about the yards."""
    reach = HALF - 0.02 - corner
    out_x, out_y = np.abs(x) - reach, np.abs(y) - reach
    return np.hypot(np.maximum(out_x, 0), np.maximum(out_y, 0)) + np.minimum(np.maximum(out_x, out_y), 0) - corner


def star_distance(x, y, size):
    return finishing.star_outline(x, y, size)


def board(x, y):
    """Height and colour of every point."""
    edge = rim_distance(x, y)
    square, home, slot = (nearest(x, y, places) for places in (TRACK, HOME, SLOTS))
    yard, middle, tip = nearest(x, y, YARDS), np.hypot(x, y), TIPS
    lane = np.minimum(square, home)
    on_lane = 1 - step(0.25, 0.29, lane)
    frame = step(-0.115, -0.085, edge)
    in_yard = 1 - step(1.27, 1.31, yard)
    ring = np.exp(-(((yard - 1.32) / 0.062) ** 4))

    z = 0.035 * on_lane + 0.075 * frame + 0.10 * ring - 0.05 * in_yard
    z = z + dish(square, 0.20, 0.10) + dish(home, 0.20, 0.10) + dish(slot, 0.20, 0.08)
    z = z + dish(middle, 0.635, 0.11)
    # A star in relief under every player's picture.
    for px, py in YARDS * 1.03:
        star = star_distance(x - px, y - py, 0.74)
        z = z + in_yard * 0.024 * (1 - step(-0.035, 0.01, star)) * step(0.20, 0.27, slot)
    z = z - np.where(edge > -0.07, 0.9 * np.maximum(edge + 0.07, 0) ** 1.5 * 4, 0)

    wood, dark, cream, white = (materials.linear(c) for c in ('#d8924e', '#8a4a2c', '#f3dcb4', '#ece9ea'))
    teal, gold = materials.linear('#1fa7a0'), materials.linear('#ffc23a')
    grain = 0.5 + 0.5 * np.sin(y * 9 + 1.2 * np.sin(x * 1.7 + y * 0.8) + 0.7 * np.sin(x * 4.1))
    colours = wood * (0.86 + 0.16 * grain[:, None])

    def paint(colours, share, colour):
        return colours + (colour - colours) * np.clip(share, 0, 1)[:, None]

    colours = paint(colours, frame, dark)
    for px, py in tip:
        star = star_distance(x - px, y - py, 0.135)
        colours = paint(colours, 1 - step(-0.012, 0.012, star), gold)
        colours = paint(colours, 1 - step(-0.012, 0.012, star + 0.045), teal)
        z = z + 0.03 * (1 - step(-0.03, 0.01, star))
    colours = paint(colours, on_lane, cream)
    colours = paint(colours, np.maximum(in_yard, ring), white)
    colours = paint(colours, 1 - step(0.19, 0.21, lane), white)
    in_centre = 1 - step(0.62, 0.65, middle)
    colours = paint(colours, in_centre, teal)
    star = star_distance(x, y, 0.43)
    colours = paint(colours, in_centre * (1 - step(-0.012, 0.012, star)), gold)
    colours = paint(colours, in_centre * (1 - step(-0.012, 0.012, star + 0.05)), materials.linear('#12807f'))
    return z, colours


def cut_out(picture):
    height, width = picture.shape[:2]
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    unit = 2 * HALF / width
    edge = rim_distance((x + 0.5) * unit - HALF, (y + 0.5) * unit - HALF)
    return np.concatenate([picture[..., :3], np.clip(0.5 - edge / unit, 0, 1)[..., None]], 2)


def shoot_board(out):
    scene.begin(70)
    surface = materials.toy('#ffffff', paint=True, rough=0.5, coat=0.25, glow=0.0)
    height_field(board, -HALF, HALF, -HALF, HALF, 0.0075, surface, 'board')
    scene.lights(center=(0, 0, 0), radius=5.2, above=True, soft=0.45, key=0.95, rim=0.2, fill=0.9)
    scene.camera(pitch=90, parallel=True, look=(0, 0, 0), scale=2 * HALF)
    scene.shoot(f'{out}/wood-board-background.webp', (1200, 1200), finish=cut_out)


def draw_dice(out):
    """Six faces in a row. The die's own rounding and light come from the game."""
    size = 128
    y, x = (np.mgrid[0:size, 0:size].astype(np.float32) + 0.5) / size * 2 - 1
    ivory, ink, red = (finishing.screen(c) for c in ('#fffdf6', '#3a2f6b', '#f0414f'))
    pips = {**PIPS, 2: [(-1, 1), (1, -1)], 4: [(a, b) for a in (-1, 1) for b in (-1, 1)]}
    pips[6] = [(a, b) for a in (-1, 1) for b in (-1, 0, 1)]
    faces = []
    for count in range(1, 7):
        face = np.ones((size, size, 3), np.float32) * ivory
        radius = 0.31 if count == 1 else 0.185
        for a, b in pips[count]:
            px, py = a * 0.47, b * 0.47
            away = np.hypot(x - px, y - py)
            # Sunk: its upper left wall lies in the shade, the lower right one in the light.
            slope = ((x - px) + (y - py)) / (1.41 * radius)
            colour = (red if count == 1 else ink) * (1 + 0.28 * np.clip(slope, -1, 1))[..., None]
            rim = np.clip((radius + 0.035 - away) * size / 4, 0, 1) * (0.5 + 0.5 * np.clip(slope, -1, 1))
            face = face + (1 - face) * (rim * 0.9)[..., None]
            inside = np.clip((radius - away) * size / 2 + 0.5, 0, 1)[..., None]
            face = face + (colour - face) * inside
        faces.append(face)
    row = np.concatenate(faces, 1)
    scene.save(np.concatenate([row, np.ones_like(row[..., :1])], 2), f'{out}/dice-texture.png')


def shoot_tokens(out):
    for name, colour, foot in (
        ('red', '#ff5a5f', '#c42850'),
        ('blue', '#3d9bff', '#1c50c8'),
        ('yellow', '#ffc52e', '#ee8418'),
        ('green', '#4fd062', '#178a58'),
    ):
        scene.begin(160)
        pose(group(pawn, colour, foot), scale=(1.25, 1.25, 1))
        scene.lights()
        scene.camera(pitch=42, parallel=True, look=(0, 0, 0.335), scale=0.96)
        scene.shoot(f'{out}/token-{name}.png', (128, 160))


def main(out, *names):
    if not names or 'dice' in names:
        scene.begin()
        draw_dice(out)
    if not names or 'tokens' in names:
        shoot_tokens(out)
    if not names or 'board' in names:
        shoot_board(out)
