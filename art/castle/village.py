"""Small mud-brick houses and the bridge of the home landscape."""

from castle.masonry import dome, MATERIALS
from studio.meshes import mesh, rounded_box
from studio.objects import group, place, pose
from studio.outlines import arch
from studio.shapes import carve, cylinder, ellipsoid, prism, tube


HOUSES = [  # x, y, width, height, top, turn
    (-5.5, 1.9, 1.15, 0.85, 'dome', 12),
    (-7.0, 2.7, 1.05, 0.75, 'wind', 4),
    (-6.6, -0.5, 0.95, 0.65, 'clay', 20),
    (7.3, 1.1, 1.15, 0.85, 'dome', -14),
    (8.6, 2.9, 1.05, 0.75, 'wind', -6),
    (7.4, -1.9, 0.9, 0.6, 'clay', -18),
]


def house(width, height, top):
    """A mud-brick house with a glazed dome, a clay one or a wind tower."""
    wall = MATERIALS['wall']
    place(rounded_box(width, width * 0.85, height, 0.07, material=wall), 0, 0, height / 2)
    door = prism(arch(width * 0.3, height * 0.6), 0.06, 0.015).turn(90)
    place(mesh(door, 'door', cells=40, material=MATERIALS['blue']), 0, -width * 0.43, 0.02)
    if top == 'dome':
        dome(0, 0, height - 0.03, width * 0.36, 'tile', ribs=0, spike=0.8)
    if top == 'clay':
        roof = ellipsoid(width * 0.38, width * 0.36, width * 0.3)
        place(mesh(roof, 'roof', cells=40, material=MATERIALS['wall2']), 0, 0, height)
    if top == 'wind':
        tower = rounded_box(width * 0.42, width * 0.42, height * 1.1, 0.04, material=wall)
        place(tower, width * 0.2, width * 0.1, height * 1.3)
        for i in (-1, 0, 1):
            slit = rounded_box(width * 0.07, 0.04, height * 0.4, 0.012, material=MATERIALS['wood'])
            place(slit, width * (0.2 + 0.11 * i), width * -0.11, height * 1.55)


def houses(height_at):
    """Builds the houses and returns the ground that they occupy: x, y, radius."""
    for x, y, width, height, top, turn in HOUSES:
        pose(group(house, width, height, top), x, y, height_at(x, y) - 0.05, turn)
    return [(x, y, width * 0.75) for x, y, width, *_ in HOUSES]


def bridge(x, y, z):
    outline = [(-1.15, -0.2), (1.15, -0.2), (1.15, 0.02), (0.5, 0.26), (0, 0.32), (-0.5, 0.26), (-1.15, 0.02)]
    opening = cylinder(0.42, 3, 0).at(0, 0, -1.5).turn(90).at(0, 0, -0.28)
    body = carve(prism(outline, 0.9, 0.05).turn(90), opening, 0.04)
    place(mesh(body, 'bridge', cells=110, material=MATERIALS['wall2']), x, y, z)
    for side in (-1, 1):
        path = [(-1.1, 0.12), (-0.5, 0.36), (0, 0.42), (0.5, 0.36), (1.1, 0.12)]
        rail = tube([(along, side * 0.42, high) for along, high in path], 0.07, 0.05)
        place(mesh(rail, 'rail', cells=90, material=MATERIALS['wall']), x, y, z)
