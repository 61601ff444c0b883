"""The four card suits as soft solids, and a playing card with them."""

import math

from studio import materials
from studio.meshes import mesh, plate
from studio.objects import place
from studio.outlines import rounded
from studio.shapes import cylinder, melt, prism

SUIT_COLOURS = {'clubs': 'ink', 'spades': 'ink', 'diamonds': 'red', 'hearts': 'red'}


def heart_outline(k=1.0):
    points = []
    for i in range(56):
        t = 2 * math.pi * i / 56
        y = 13 * math.cos(t) - 5 * math.cos(2 * t) - 2 * math.cos(3 * t) - math.cos(4 * t)
        points.append((k * math.sin(t) ** 3, k * (y + 2.5) / 16.5))
    return points


def stem(thickness, edge):
    return prism([(-0.34, -1), (0.34, -1), (0.1, -0.2), (-0.1, -0.2)], thickness, edge)


def suit(name, thickness=0.3, edge=0.08):
    """About two units high and wide, in the xy plane, centred."""
    if name == 'hearts':
        return prism(heart_outline(), thickness, edge)
    if name == 'diamonds':
        return prism([(0, -1.05), (0.78, 0), (0, 1.05), (-0.78, 0)], thickness, edge)
    if name == 'spades':
        leaf = prism([(-x, -y) for x, y in heart_outline()], thickness, edge).at(0, 0.12, 0)
        return melt(leaf, stem(thickness, edge), 0.06)
    disc = lambda x, y: cylinder(0.47, thickness, edge).at(x, y, -thickness / 2)
    return melt(disc(0, 0.5), disc(-0.5, -0.2), disc(0.5, -0.2), stem(thickness, edge), 0.08)


def suit_materials():
    return {'ink': materials.ink('#2a2660'), 'red': materials.toy('#ff4d57', '#d42a4d', rough=0.22, coat=0.8)}


CARD = rounded([(-0.7, -1), (0.7, -1), (0.7, 1), (-0.7, 1)], 0.17)


def card(name, colours, white, front=True):
    """One card, 1.4 x 2 units, standing upright and facing the camera (-y)."""
    place(plate(CARD, 0.05, 0.02, white, 'card'), turn=(90, 0, 0))
    ink = colours[SUIT_COLOURS[name]]
    marks = [(-0.46, 0.70, 0.17, 0), (0.46, -0.70, 0.17, 180)] + [
        (0, 0, 0.46, 0)
    ] * front  # on the cards behind only the corner is visible
    for x, z, size, turn in marks:
        place(mesh(suit(name), name, cells=110 if size > 0.2 else 50, material=ink), x, -0.03, z, (90, turn, 0), size)
