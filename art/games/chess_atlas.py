"""Chess skins: one atlas each, and the shop pictures with king and pawn on a corner of the board.
    blender -b -P art/run.py -- games/chess_atlas.py OUT [atlas | shop] [skin ...]

An atlas is 1024 x 1344: the board on top, then a row of white and a row of black pieces."""

import os

import bpy
import numpy as np
from games import chess_boards
from games.chess_pieces import PIECES
from studio import materials, scene
from studio.meshes import rounded_box
from studio.objects import add_object, group, place, pose

WIDTH, HEIGHT, CROP, STEP, LEFT, TOP = 1024, 1344, 150, 160, 37, 1029
ORDER = ('king', 'queen', 'rook', 'bishop', 'knight', 'pawn')


def node(material, kind, **inputs):
    made = material.node_tree.nodes.new(kind)
    for name, value in inputs.items():
        made.inputs[name.replace('_', ' ')].default_value = value
    return made


def grained(material, colour, scale, low, high, stretch=(1, 1, 1), bump=0.0):
    """Blends in a second colour along distorted noise (veins, grain) and roughens the surface."""
    tree = material.node_tree
    surface = tree.nodes['Principled BSDF']
    place_, moved = tree.nodes.new('ShaderNodeTexCoord'), node(material, 'ShaderNodeMapping', Scale=stretch)
    pattern = node(material, 'ShaderNodeTexNoise', Scale=scale, Detail=3, Distortion=1.6)
    ramp = tree.nodes.new('ShaderNodeValToRGB')
    tree.links.new(place_.outputs['Object'], moved.inputs['Vector'])
    tree.links.new(moved.outputs[0], pattern.inputs['Vector'])
    tree.links.new(pattern.outputs['Fac'], ramp.inputs[0])
    stops = ramp.color_ramp.elements  # a narrow range of the noise becomes the line
    stops[0].position, stops[1].position = low, high
    stops[0].color = stops[1].color = (0, 0, 0, 1)
    stops.new((low + high) / 2).color = (0.8, 0.8, 0.8, 1)
    old = surface.inputs['Base Color'].links[0].from_socket
    tree.links.new(materials.mix(tree, ramp.outputs[0], old, (*materials.rgb(colour), 1)), surface.inputs['Base Color'])
    if bump:
        fine = node(material, 'ShaderNodeTexNoise', Scale=9, Detail=4)
        relief = node(material, 'ShaderNodeBump', Strength=bump, Distance=0.06)
        tree.links.new(place_.outputs['Object'], fine.inputs['Vector'])
        tree.links.new(fine.outputs['Fac'], relief.inputs['Height'])
        tree.links.new(relief.outputs[0], surface.inputs['Normal'])
    return material


def side_materials(body, trim, ink, line, **finish):
    """`line` is the colour of the contour."""
    look = dict(rough=0.33, glow=0.32) | finish
    return dict(
        body=materials.toy(*body, **look),
        trim=materials.toy(*trim, rough=0.25, coat=0.6),
        ink=materials.ink(ink),
        line=line,
    )


def toy_set():
    return (
        side_materials(('#fffaf0', '#efc79f'), ('#ffc02a', '#ef8a1a'), '#3a2547', '#84492c'),
        side_materials(('#4a4fae', '#23205c'), ('#2fe0ee', '#1a8fd0'), '#12122e', '#15123f'),
    )


def classic_set():
    white = side_materials(('#ffdca6', '#d08c50'), ('#c97a45', '#93502f'), '#4a2a22', '#6b3a20', rough=0.4)
    black = side_materials(('#8a4d33', '#47232a'), ('#f0b871', '#c47c43'), '#1f1014', '#2b1212', rough=0.4)
    grained(white['body'], '#c88d52', 2.2, 0.42, 0.56, (1, 1, 0.25))
    grained(black['body'], '#542a26', 2.2, 0.42, 0.56, (1, 1, 0.25))
    return white, black


def marble_set():
    white = side_materials(('#ffffff', '#cfc6ea'), ('#ffc02a', '#ef8a1a'), '#3a2f5c', '#5d4d86', rough=0.15, coat=0.9)
    black = side_materials(('#115a54', '#08262f'), ('#ffc02a', '#ef8a1a'), '#071d24', '#051c24', rough=0.15, coat=0.9)
    grained(white['body'], '#a59cc9', 0.8, 0.475, 0.52)
    grained(black['body'], '#4fae98', 0.8, 0.485, 0.515)
    return white, black


def grass_set():
    white = side_materials(('#fffbee', '#f0cf9a'), ('#45b9f5', '#2a78d8'), '#4b3a2a', '#6b4a2c', rough=0.5)
    black = side_materials(('#9b4f3a', '#54243a'), ('#ffb52e', '#f07d12'), '#2a1020', '#35131f', rough=0.5)
    return white, black


def red_stone_set():
    white = side_materials(('#fff0dc', '#eab890'), ('#e2614a', '#a83440'), '#6e2433', '#86342f', rough=0.7, coat=0)
    black = side_materials(('#8c2a38', '#43142c'), ('#ff9a4a', '#e2502e'), '#240a18', '#2a0b1a', rough=0.7, coat=0)
    grained(white['body'], '#e8bd9c', 2, 0.40, 0.52, (0.4, 0.4, 2), bump=0.55)
    grained(black['body'], '#5c1830', 2, 0.40, 0.52, (0.4, 0.4, 2), bump=0.55)
    return white, black


def pixel_set():
    return (
        side_materials(('#ffffff', '#ffc98f'), ('#ffb020', '#f0701a'), '#2a2050', '#1f1240', glow=0.1),
        side_materials(('#3f2ca0', '#1d1158'), ('#ff5fb8', '#c82a90'), '#140a38', '#1f1240', glow=0.1),
    )


SETS = {
    'textured': toy_set,
    'classic': classic_set,
    'marble': marble_set,
    'grass': grass_set,
    'pixel': pixel_set,
    'red-stone': red_stone_set,
}


# Height of a piece in its cell of the atlas, in pixels, including its contour.
HEIGHTS = dict(king=141, queen=138, rook=127, bishop=138, knight=138, pawn=122)
PITCH, LINE, DOT = 16, 2, 5


def stand(name, mats):
    if name == 'knight':
        return pose(group(PIECES[name], mats), turn=(0, 0, -24), scale=(1.45, 1.3, 1.22))
    return pose(group(PIECES[name], mats))


def contour(colour, width=LINE):
    """Contour colour: separates light pieces from light squares and dark ones from dark squares."""
    tint = np.array([int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)])

    def post(a):
        h, w = a.shape[:2]
        cover = a[..., 3]
        near = np.pad(cover, width)
        line = np.zeros_like(cover)
        for y, x in np.ndindex(2 * width + 1, 2 * width + 1):
            share = np.clip(width + 0.5 - np.hypot(y - width, x - width), 0, 1)
            line = np.maximum(line, near[y : y + h, x : x + w] * share)
        line *= 1 - cover
        out = (cover + line)[..., None]
        colours = a[..., :3] * cover[..., None] + tint * line[..., None]
        return np.concatenate([colours / np.maximum(out, 1e-4), out], 2)

    return post


def as_pixels(colour, dot=DOT):
    """Comic style: few colours, halftone dots and a contour."""
    tint = np.array([int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)])

    def post(a):
        dots = a.shape[0] // dot
        small = a.reshape(dots, dot, dots, dot, 4)
        cover = small[..., 3].mean((1, 3))
        colours = (small[..., :3] * small[..., 3:]).sum((1, 3)) / np.maximum(small[..., 3:].sum((1, 3)), 1e-4)
        colours = np.round(colours * 7) / 7
        solid = np.pad(cover > 0.5, 1)
        near = solid[:-2, 1:-1] | solid[2:, 1:-1] | solid[1:-1, :-2] | solid[1:-1, 2:]
        solid = solid[1:-1, 1:-1]
        colours = np.where(solid[..., None], colours, tint)
        out = np.concatenate([colours, (solid | near)[..., None]], 2)
        return out.repeat(dot, 0).repeat(dot, 1).astype(np.float32)

    return post


def piece(skin, side, name):
    """One cell of the atlas as sRGB values."""
    scene.begin(200)
    mats = SETS[skin]()[side]
    parts, upright = stand(name, mats), skin == 'grass'
    if upright:  # drawn larger than a square, so slimmer to keep a gap between neighbours
        pose(parts, scale=(0.94, 0.94, 1))
    scene.lights(center=(0, 0, 0.9), radius=1.3)
    pitch, line = np.radians(PITCH), DOT if skin == 'pixel' else LINE
    points = scene.visible_points()
    across, up = points[:, 0], points @ np.array([0, np.sin(pitch), np.cos(pitch)])
    pixel = np.ptp(up) / (HEIGHTS[name] * (0.95 if upright else 1) - 2 * line)
    # Pieces are centred in their cell; with the grass skin they stand on its lower edge.
    middle = up.min() + pixel * (CROP / 2 - line - 3) if upright else (up.min() + up.max()) / 2
    look = ((across.min() + across.max()) / 2, 0, middle / np.cos(pitch))
    scene.camera(pitch=PITCH, parallel=True, look=look, scale=pixel * CROP)
    post = (as_pixels if skin == 'pixel' else contour)(mats['line'])
    return scene.shoot(os.path.join(scene.SCRATCH, 'piece.png'), CROP, finish=post)


def atlas(skin, path):
    sheet = np.zeros((HEIGHT, WIDTH, 4), np.float32)
    sheet[: chess_boards.SIDE] = chess_boards.paint(skin)
    for side in (0, 1):
        for column, name in enumerate(ORDER):
            x, y = LEFT + STEP * column, TOP + STEP * side
            sheet[y : y + CROP, x : x + CROP] = piece(skin, side, name)
    scene.save(sheet, path, 90)


SQUARE = 1.84
"""Side of a square under the pieces of the shop's picture."""


def corner(skin, edge):
    """Four squares, on which the meadow has most flowers; their upper side is at z = 0. `edge` is the colour below."""
    painted = chess_boards.paint(skin, (2, 4), 2, 256)
    height, width = painted.shape[:2]
    image = bpy.data.images.new('board', width, height)
    image.pixels.foreach_set(np.ascontiguousarray(painted[::-1], np.float32).ravel())
    image.pack()
    cover = materials.toy('#ffffff', paint=True, rough=0.45, coat=0.2, glow=0)
    texture = cover.node_tree.nodes.new('ShaderNodeTexImage')
    texture.image = image
    cover.node_tree.links.new(texture.outputs[0], cover.node_tree.nodes['Principled BSDF'].inputs['Base Color'])
    half, rim = SQUARE, 0.03
    data = bpy.data.meshes.new('cover')
    data.from_pydata([(x, y, 0) for x, y in ((-half, -half), (half, -half), (half, half), (-half, half))], [], [range(4)])
    data.uv_layers.new().data.foreach_set('uv', [0, 0, 1, 0, 1, 1, 0, 1])
    add_object(data, 'cover', cover)
    base = rounded_box(2 * (half + rim), 2 * (half + rim), 0.34, 0.06, material=materials.toy(edge, rough=0.4))
    place(base, 0, 0, -0.175)


def shop(skin, path):
    """King and pawn on a corner of their board. Pieces have a contour on the board, too, so they are rendered twice."""
    scene.begin(100)
    white, black = SETS[skin]()
    board = group(corner, skin, white['line'])
    pose(stand('king', white), -SQUARE / 2, -0.86, 0)
    pose(stand('pawn', black), SQUARE / 2 + 0.04, -1.0, 0)
    scene.lights(center=(0, 0, 0.9), radius=1.6)
    scene.camera(pitch=27, yaw=-7, parallel=True, look=(0, 0, 0.3), scale=4.36)
    line = as_pixels(white['line'], 10) if skin == 'pixel' else contour(white['line'], 4)
    below = scene.shoot(path, 640, finish=line)
    for part in board:
        part.hide_render = True

    def on_board(pieces):
        pieces = line(pieces)
        cover = pieces[..., 3:]
        colours = pieces[..., :3] * cover + below[..., :3] * (1 - cover)
        return np.concatenate([colours, np.maximum(cover, below[..., 3:])], 2)

    scene.shoot(path, 640, finish=on_board)


def main(out, kind, *skins):
    """`kind` is "atlas" or "shop"."""
    for skin in skins or SETS:
        if kind == 'atlas':
            atlas(skin, f'{out}/{skin}-atlas.webp')
        elif skin != 'classic':
            shop(skin, f'{out}/{"default" if skin == "textured" else skin}.png')
