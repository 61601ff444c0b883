"""Billiards from straight above: the table and the floor of the club around it.
blender -b -P art/run.py -- games/billiards.py OUT [table] [floor]

One unit is 100 units of the game's table, whose measures are repeated here from
`src/rules/billiards/billiards.ts`. The light comes from the lower left, as on the balls that the game draws."""

import numpy as np
from studio import materials, scene
from studio.finishing import star_outline
from studio.materials import linear
from studio.meshes import height_field
from studio.patterns import blend, noise, smooth_step

HALF_X, HALF_Y = 1.40, 2.80  # the cloth between the cushions
RAIL_X, RAIL_Y = 0.38, 0.36
HOLE = 0.18
CUSHION = 0.125
AWAY = -1.0  # height of the parts of a surface that must not be seen
POCKETS = [(x, y) for x in (-HALF_X, HALF_X) for y in (-HALF_Y, 0, HALF_Y)]


def box_distance(x, y, half_x, half_y, corner=0.0):
    """To the edge of a rectangle with round corners, negative inside."""
    out_x, out_y = np.abs(x) - half_x + corner, np.abs(y) - half_y + corner
    return np.hypot(np.maximum(out_x, 0), np.maximum(out_y, 0)) + np.minimum(np.maximum(out_x, out_y), 0) - corner


def pocket_distance(x, y):
    """To the middle of the nearest pocket."""
    return np.min([np.hypot(x - px, y - py) for px, py in POCKETS], 0)


def jaw_distance(x, y):
    """To the cut ends of the cushions, which open towards the cloth; negative inside the mouths."""
    hole = pocket_distance(x, y)
    outside = np.maximum(box_distance(x, y, HALF_X, HALF_Y), 0)
    return hole - HOLE - 0.035 + 0.25 * outside


def cloth(x, y):
    """Bed and cushions, with the holes."""
    outside = box_distance(x, y, HALF_X, HALF_Y)
    hole = pocket_distance(x, y)
    weave = noise(x, y, 60, 3) * 0.55 + noise(x, y, 9, 5) * 0.3 + noise(x, y, 2, 7) * 0.15
    colour = linear('#0b7f7c') * (0.86 + 0.28 * weave)[:, None]
    colour = blend(colour, linear('#c9f2e4'), medallion(x, y) * 0.03)
    line = 1 - smooth_step(0.003, 0.008, np.abs(y + 1.30))
    spots = [1 - smooth_step(0.017, 0.023, np.hypot(x, y - at)) for at in (1.30, -1.30)]
    marks = np.max([line, *spots], 0) * (outside < 0)
    colour = blend(colour, linear('#d8efe2'), marks * 0.28)
    # Balls wear the cloth at the mouths of the pockets.
    colour = blend(colour, colour * 0.6, 1 - smooth_step(HOLE, HOLE + 0.13, hole))
    # A cushion leans over the cloth: a lit nose above a dark gap.
    jaw = jaw_distance(x, y)
    cushion = smooth_step(0, 0.004, np.minimum(outside, jaw))
    nose = np.clip(np.minimum(outside, jaw) / 0.035, 0, 1)
    z = cushion * (0.085 + 0.035 * np.sqrt(1 - (1 - nose) ** 2)) + 0.03 * cushion * smooth_step(0.03, CUSHION, outside)
    colour = blend(colour, linear('#0f9a90') * (0.9 + 0.2 * weave)[:, None], cushion)
    gap = np.exp(-(((outside + 0.004) / 0.016) ** 2)) * (outside < 0) * (jaw > 0)
    colour = blend(colour, colour * 0.25, gap)
    down = 1 - smooth_step(HOLE - 0.05, HOLE, hole)
    z = np.where(outside > CUSHION + 0.02, AWAY, z - 0.45 * down)
    return z, blend(colour, linear('#0b0a0e'), 1 - smooth_step(HOLE - 0.035, HOLE - 0.01, hole))


def medallion(x, y):
    """Eight-pointed stars woven into the middle of the cloth."""
    line = lambda distance: 1 - smooth_step(0.006, 0.014, np.abs(distance))
    away = np.hypot(x, y)
    rings = [line(away - 0.66), line(away - 0.70), line(star_outline(x, y, 0.44)), line(star_outline(x, y, 0.40))]
    inner = 0.6 * (1 - smooth_step(-0.01, 0.01, star_outline(x, y, 0.24)))
    return np.max([*rings, inner], 0)


def walnut(along, across, seed):
    """Long dark fibres with slow waves."""
    bend = across + 0.07 * noise(along, across * 0.2, 0.8, seed)
    fibre = noise(along * 0.05, bend, 42, seed + 1) * 0.5 + noise(along * 0.1, bend, 110, seed + 2) * 0.5
    wave = 0.5 + 0.5 * np.sin(bend * 75 + 4 * noise(along * 0.35, bend * 0.5, 2.2, seed + 3))
    share = np.clip(0.5 * fibre + 0.5 * wave**2, 0, 1)
    return blend(np.broadcast_to(linear('#351510'), (len(along), 3)), linear('#9a4f2a'), share)


def rail(x, y):
    """The wooden frame; its corners are cut off diagonally."""
    inner = box_distance(x, y, HALF_X + CUSHION, HALF_Y + CUSHION)
    rim = -box_distance(x, y, HALF_X + RAIL_X, HALF_Y + RAIL_Y, 0.26)
    long_side = (np.abs(x) - HALF_X) > (np.abs(y) - HALF_Y)
    colour = np.where(long_side[:, None], walnut(y, x, 3), walnut(x, y, 9))
    seam = np.abs((np.abs(x) - HALF_X) - (np.abs(y) - HALF_Y)) / 1.414
    colour = blend(colour, colour * 0.35, (1 - smooth_step(0.002, 0.008, seam)) * (inner > 0))
    inlay = 1 - smooth_step(0.004, 0.008, np.abs(rim - 0.085))
    colour = blend(colour, linear('#e8b060'), inlay * 0.8)
    colour = blend(colour, linear('#fff2d6'), 1 - smooth_step(-0.004, 0.004, sight_distance(x, y)))
    round_edge = lambda away, wide: 1 - np.sqrt(np.clip(1 - (1 - np.clip(away / wide, 0, 1)) ** 2, 0, 1))
    z = 0.21 - 0.12 * round_edge(rim, 0.09) - 0.05 * round_edge(inner, 0.03)
    hole = pocket_distance(x, y)
    # The frame also fills the picture's corners, which the game cuts off.
    return np.where((inner < 0) | (hole < HOLE + 0.03), AWAY, np.maximum(z, 0.09)), colour


def sight_distance(x, y):
    """Inlaid diamonds that divide the long sides into eight parts and the short ones into four."""
    places = [(s * (HALF_X + 0.235), y0) for s in (1, -1) for y0 in (-2.1, -1.4, -0.7, 0.7, 1.4, 2.1)]
    places += [(x0, s * (HALF_Y + 0.225)) for s in (1, -1) for x0 in (-0.7, 0, 0.7)]
    away = []
    for px, py in places:
        wide, high = (0.028, 0.05) if abs(px) > HALF_X else (0.05, 0.028)
        away.append((np.abs(x - px) / wide + np.abs(y - py) / high - 1) * 0.028)
    return np.min(away, 0)


def collar(x, y):
    """Brass around each pocket, open towards the cloth."""
    hole = pocket_distance(x, y)
    mouth = box_distance(x, y, HALF_X, HALF_Y) - 0.03
    across = np.abs(hole - HOLE - 0.035) - 0.04
    inside = np.maximum(across, -mouth)
    round_top = np.sqrt(np.clip(1 - (1 + np.clip(inside / 0.035, -1, 0)) ** 2, 0, 1))
    colour = np.broadcast_to(linear('#f0a93c'), (len(x), 3))
    return np.where(inside < 0, 0.19 + 0.05 * round_top, AWAY), colour


def club_light():
    """A long lamp over the table and a weaker one at the lower left, which gives the shadows their direction."""
    scene.disc_lamp('key', (-3.6, -4.6, 5.0), (0, 0, 0), 1.0, 560, '#ffe9cc')
    scene.disc_lamp('lamp', (0, 0, 3.0), (0, 0, 0), 1.6, 130, '#fff0d8')
    scene.disc_lamp('rim', (4.5, 5.0, 3.0), (0, 0, 0), 2.4, 60, '#9fdcff')
    scene.sky(0.16)


def from_above(path, height, size, edges):
    """`edges`: brightness at the picture's edges, where the lamp's light ends."""

    def lamplight(picture):
        rows, columns = picture.shape[:2]
        y, x = np.mgrid[0:rows, 0:columns].astype(np.float32)
        away = np.hypot((x / columns - 0.5) * 1.5, (y / rows - 0.5) * 1.7)
        light = (1.12 + (edges - 1.12) * smooth_step(0.12, 1.0, away))[..., None]
        warm = np.array([1.0, 0.99, 0.95], np.float32)
        return np.concatenate([np.clip(picture[..., :3] * light * warm, 0, 1), np.ones_like(picture[..., 3:])], 2)

    scene.camera(pitch=90, parallel=True, look=(0, 0, 0), scale=height)
    scene.shoot(path, size, finish=lamplight)


def shoot_table(out):
    scene.begin(70)
    half_x, half_y, fine = HALF_X + RAIL_X, HALF_Y + RAIL_Y, 0.005
    area = (-half_x, half_x, -half_y, half_y, fine)
    felt = materials.toy('#ffffff', paint=True, rough=0.9, coat=0, glow=0.05)
    wood = materials.toy('#ffffff', paint=True, rough=0.32, coat=0.7, glow=0)
    brass = materials.toy('#ffffff', paint=True, rough=0.25, coat=0.5, metal=0.85, glow=0)
    height_field(cloth, *area, felt, 'cloth')
    height_field(rail, *area, wood, 'rail')
    height_field(collar, *area, brass, 'collar')
    club_light()
    from_above(f'{out}/walnut-table.webp', 2 * half_y, (1068, 1896), 0.9)


FLOOR_X, FLOOR_Y = 5.4, 9.6
RUG_X, RUG_Y = 4.55, 7.0


def parquet(x, y):
    """Herringbone of dark oak."""
    wide, long = 0.46, 1.84
    u, v = (x + y) / 1.4142, (y - x) / 1.4142
    column, row = np.floor(u / wide), np.floor(v / wide)
    turn = np.mod(column - row, 2 * long / wide)
    lies = turn < long / wide
    # Each plank covers four squares of the diagonal grid, along one axis or the other.
    along = np.where(lies, u - (column - turn) * wide, v - (row - (2 * long / wide - 1 - turn)) * wide)
    across = np.where(lies, v - row * wide, u - column * wide)
    first = np.where(lies, column - turn, column) * 7.3 + np.where(lies, row, row - (7 - turn)) * 3.1
    tone = noise(first, first * 0.37, 0.61, 4)
    grain = noise(along * 0.7 + first, across, 16, 6) * 0.6 + noise(along * 0.3 + first, across, 50, 8) * 0.4
    colour = blend(np.broadcast_to(linear('#2a1a1c'), (len(x), 3)), linear('#5c3a30'), 0.55 * tone + 0.45 * grain)
    edge = np.minimum(np.minimum(along, long - along), np.minimum(across, wide - across))
    return -0.03 * (1 - smooth_step(0, 0.03, edge)), blend(colour * 0.35, colour, smooth_step(0.005, 0.022, edge))


def rug(x, y):
    """Persian rug under the table: a border of stars between two bands, and a fringe at both ends."""
    edge = -box_distance(x, y, RUG_X, RUG_Y)
    knots = 0.82 + 0.36 * noise(x, y, 26, 5)
    paint = lambda colour, tone, share: blend(colour, linear(tone), share)
    beyond = lambda depth: smooth_step(depth - 0.01, depth + 0.01, edge)
    band = lambda low, high: beyond(low) * (1 - beyond(high))
    colour = np.broadcast_to(linear('#6e1f2e'), (len(x), 3))
    colour = paint(colour, '#d9a35a', np.maximum(band(0.12, 0.17), band(1.02, 1.07)))
    colour = paint(colour, '#173a52', band(0.17, 1.02))
    on_side = (RUG_X - np.abs(x)) < (RUG_Y - np.abs(y))
    pitch = np.where(on_side, 2 * (RUG_Y - 0.6) / 16, 2 * (RUG_X - 0.6) / 10)
    along = np.mod(np.where(on_side, y, x) + pitch / 2, pitch) - pitch / 2
    star = star_outline(along, edge - 0.6, 0.25)
    colour = paint(colour, '#d9a35a', (1 - smooth_step(-0.01, 0.01, star)) * band(0.17, 1.02))
    colour = paint(colour, '#8e2a3a', (1 - smooth_step(-0.01, 0.01, star + 0.05)) * band(0.17, 1.02))
    colour = paint(colour, '#e9c98c', (1 - smooth_step(-0.01, 0.01, star + 0.17)) * band(0.17, 1.02))
    fringe = (np.abs(y) > RUG_Y) & (np.abs(y) < RUG_Y + 0.3) & (np.abs(x) < RUG_X - 0.03)
    thread = fringe & (np.abs(np.mod(x + 0.05 * noise(x, y, 4, 2), 0.11) - 0.055) < 0.035)
    colour = np.where(thread[:, None], linear('#d8c39c'), colour * knots[:, None])
    return np.where(edge > 0, 0.05 + 0.01 * knots, np.where(thread, 0.03, AWAY)), colour


def shoot_floor(out):
    scene.begin(50)
    area = (-FLOOR_X, FLOOR_X, -FLOOR_Y, FLOOR_Y, 0.012)
    height_field(parquet, *area, materials.toy('#ffffff', paint=True, rough=0.4, coat=0.3, glow=0), 'parquet')
    height_field(rug, *area, materials.toy('#ffffff', paint=True, rough=0.95, coat=0, glow=0.05), 'rug')
    scene.disc_lamp('key', (-8, -9, 11), (0, 0, 0), 3, 2400, '#ffe2bc')
    scene.sky(0.12)
    from_above(f'{out}/club-floor.webp', 2 * FLOOR_Y, (1080, 1920), 0.36)


def main(out, *names):
    if not names or 'table' in names:
        shoot_table(out)
    if not names or 'floor' in names:
        shoot_floor(out)
