"""Chess skins: one atlas each, and the shop pictures with king and pawn.
    blender -b --python-exit-code 1 -P chess_atlas.py -- OUT [atlas | shop] [skin ...]

An atlas is 1024 x 1344: the board on top, then a row of white and a row of black pieces."""

import os, sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import chess_boards as boards
import numpy as np
import studio as st
from chess_pieces import PIECES
from parts import group, pose

WIDTH, HEIGHT, CROP, STEP, LEFT, TOP = 1024, 1344, 150, 160, 37, 1029
ORDER = ('king', 'queen', 'rook', 'bishop', 'knight', 'pawn')


def node(material, kind, **inputs):
    made = material.node_tree.nodes.new(kind)
    for name, value in inputs.items():
        made.inputs[name.replace('_', ' ')].default_value = value
    return made


def grained(material, colour, scale, low, high, stretch=(1, 1, 1), bump=0.0):
    """Mixes a second colour in along bent noise (veins, grain) and roughens the surface."""
    tree = material.node_tree
    surface = tree.nodes['Principled BSDF']
    place_, moved = tree.nodes.new('ShaderNodeTexCoord'), node(material, 'ShaderNodeMapping', Scale=stretch)
    pattern = node(material, 'ShaderNodeTexNoise', Scale=scale, Detail=3, Distortion=1.6)
    ramp = tree.nodes.new('ShaderNodeValToRGB')
    tree.links.new(place_.outputs['Object'], moved.inputs['Vector'])
    tree.links.new(moved.outputs[0], pattern.inputs['Vector'])
    tree.links.new(pattern.outputs['Fac'], ramp.inputs[0])
    stops = ramp.color_ramp.elements  # a band in the middle of the noise becomes the line
    stops[0].position, stops[1].position = low, high
    stops[0].color = stops[1].color = (0, 0, 0, 1)
    stops.new((low + high) / 2).color = (0.8, 0.8, 0.8, 1)
    old = surface.inputs['Base Color'].links[0].from_socket
    tree.links.new(st.mix(tree, ramp.outputs[0], old, (*st.rgb(colour), 1)), surface.inputs['Base Color'])
    if bump:
        fine = node(material, 'ShaderNodeTexNoise', Scale=9, Detail=4)
        relief = node(material, 'ShaderNodeBump', Strength=bump, Distance=0.06)
        tree.links.new(place_.outputs['Object'], fine.inputs['Vector'])
        tree.links.new(fine.outputs['Fac'], relief.inputs['Height'])
        tree.links.new(relief.outputs[0], surface.inputs['Normal'])
    return material


def materials(body, trim, ink, **finish):
    look = dict(rough=0.33, glow=0.32) | finish
    return dict(body=st.toy(*body, **look), trim=st.toy(*trim, rough=0.25, coat=0.6), ink=st.ink(ink))


def toy_set():
    return (
        materials(('#fff3dd', '#dd9f6c'), ('#ffc02a', '#ef8a1a'), '#3a2547'),
        materials(('#4a4fae', '#23205c'), ('#2fe0ee', '#1a8fd0'), '#12122e'),
    )


def classic_set():
    white = materials(('#ffdca6', '#d08c50'), ('#c97a45', '#93502f'), '#4a2a22', rough=0.4)
    black = materials(('#8a4d33', '#47232a'), ('#f0b871', '#c47c43'), '#1f1014', rough=0.4)
    grained(white['body'], '#c88d52', 2.2, 0.42, 0.56, (1, 1, 0.25))
    grained(black['body'], '#542a26', 2.2, 0.42, 0.56, (1, 1, 0.25))
    return white, black


def marble_set():
    white = materials(('#ffffff', '#cfc6ea'), ('#ffc02a', '#ef8a1a'), '#3a2f5c', rough=0.15, coat=0.9)
    black = materials(('#17685f', '#0b3140'), ('#ffc02a', '#ef8a1a'), '#071d24', rough=0.15, coat=0.9)
    grained(white['body'], '#a59cc9', 0.8, 0.475, 0.52)
    grained(black['body'], '#7fe0c0', 0.8, 0.485, 0.515)
    return white, black


def grass_set():
    white = materials(('#fffbee', '#f0cf9a'), ('#7ed04f', '#2f9a52'), '#4b3a2a', rough=0.5)
    black = materials(('#9b4f3a', '#54243a'), ('#ffb52e', '#f07d12'), '#2a1020', rough=0.5)
    return white, black


def red_stone_set():
    white = materials(('#ffe0bd', '#dd9a74'), ('#e2614a', '#a83440'), '#6e2433', rough=0.7, coat=0)
    black = materials(('#8c2a38', '#43142c'), ('#ff9a4a', '#e2502e'), '#240a18', rough=0.7, coat=0)
    grained(white['body'], '#d99b78', 2, 0.40, 0.52, (0.4, 0.4, 2), bump=0.55)
    grained(black['body'], '#5c1830', 2, 0.40, 0.52, (0.4, 0.4, 2), bump=0.55)
    return white, black


def pixel_set():
    return (
        materials(('#ffffff', '#ffc98f'), ('#ffb020', '#f0701a'), '#2a2050', glow=0.1),
        materials(('#5a3fc0', '#2c1a6e'), ('#ff5fb8', '#c82a90'), '#140a38', glow=0.1),
    )


SETS = {
    'textured': toy_set,
    'classic': classic_set,
    'marble': marble_set,
    'grass': grass_set,
    'pixel': pixel_set,
    'red-stone': red_stone_set,
}


HEIGHTS = dict(king=0.84, queen=0.92, rook=1.0, bishop=0.96, knight=1.0, pawn=1.04)


def stand(name, mats):
    """Wider and lower than a tournament piece: on a phone a square is only 45 pixels wide."""
    wide = 1.12
    return pose(group(PIECES[name], mats), r=(0, 0, -28 if name == 'knight' else 0), s=(wide, wide, HEIGHTS[name]))


def as_pixels(a, dots=30):
    """Few colours, hard dots and a dark outline."""
    h = a.shape[0] // dots
    small = a.reshape(dots, h, dots, h, 4)
    cover = small[..., 3].mean((1, 3))
    colour = (small[..., :3] * small[..., 3:]).sum((1, 3)) / np.maximum(small[..., 3:].sum((1, 3)), 1e-4)
    colour = np.round(colour * 7) / 7
    solid = np.pad(cover > 0.5, 1)
    near = solid[:-2, 1:-1] | solid[2:, 1:-1] | solid[1:-1, :-2] | solid[1:-1, 2:]
    solid = solid[1:-1, 1:-1]
    colour = np.where(solid[..., None], colour, np.array([0.12, 0.07, 0.25]))
    out = np.concatenate([colour, (solid | near)[..., None]], 2)
    return out.repeat(h, 0).repeat(h, 1).astype(np.float32)


def middle(pitch):
    """The height on the z axis that lies in the middle of the finished pieces, seen at that pitch."""
    up = st.bounds() @ np.array([0, np.sin(np.radians(pitch)), np.cos(np.radians(pitch))])
    return (up.min() + up.max()) / 2 / np.cos(np.radians(pitch))


def piece(skin, side, name):
    """One crop of the atlas as screen values."""
    st.begin(200)
    stand(name, SETS[skin]()[side])
    st.lights(center=(0, 0, 0.7), radius=1.05)
    if skin == 'grass':  # stands on the lower rim of its crop
        st.camera(pitch=20, ortho=True, look=(0, 0, 0.78), scale=1.90)
    else:  # small pieces stand half way between foot line and middle
        st.camera(pitch=28, ortho=True, look=(0, 0, (middle(28) + 0.64) / 2), scale=1.84)
    return st.shoot(os.path.join(st.TMP, 'piece.png'), CROP, post=as_pixels if skin == 'pixel' else None)


def atlas(skin, path):
    sheet = np.zeros((HEIGHT, WIDTH, 4), np.float32)
    sheet[: boards.SIDE] = boards.paint(skin)
    for side in (0, 1):
        for column, name in enumerate(ORDER):
            x, y = LEFT + STEP * column, TOP + STEP * side
            sheet[y : y + CROP, x : x + CROP] = piece(skin, side, name)
    st.save(sheet, path, 90)


def shop(skin, path):
    """King and pawn on two squares of their board."""
    st.begin(200)
    white, black = SETS[skin]()
    pose(stand('king', white), -0.42, 0.12, 0)
    pose(stand('pawn', black), 0.68, -0.42, 0)
    st.lights(center=(0, 0, 0.7), radius=1.25)
    st.camera(pitch=14, ortho=True, look=(0.10, 0, 0.70), scale=2.58)
    st.shoot(path, 256, quality=80, post=(lambda a: as_pixels(a, 64)) if skin == 'pixel' else None)


if __name__ == '__main__':
    out, what, *skins = sys.argv[sys.argv.index('--') + 1 :]
    for skin in skins or SETS:
        if what == 'atlas':
            atlas(skin, f'{out}/{skin}-atlas.webp')
        elif skin != 'classic':
            shop(skin, f'{out}/default.webp' if skin == 'textured' else f'{out}/{skin}.png')
