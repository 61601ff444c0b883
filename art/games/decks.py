"""Shop pictures of the card backs: a small deck with its back up.
blender -b -P art/run.py -- games/decks.py OUT [default | royal | midnight]
"""

from games.suits import CARD
from studio import materials, scene
from studio.meshes import mesh, plate
from studio.objects import group, place, pose
from studio.outlines import star
from studio.shapes import carve, cylinder, prism

BACKS = {  # rim, field, ornament, inner ornament
    'default': ('#fffdf8', '#2d7fe0', '#fffdf8', '#7cc4ff'),
    'royal': ('#ffc62e', '#a31f4d', '#ffc62e', '#ff7a6a'),
    'midnight': ('#8f9df0', '#1d1a52', '#dfe6ff', '#6a6be0'),
}


def flat(colour, **look):
    return materials.toy(colour, None, **(dict(rough=0.45, coat=0.3, glow=0.08) | look))


def ornament(kind, light, soft):
    """Stars for the bright backs; moon and stars for the dark one."""
    if kind == 'midnight':
        moon = carve(cylinder(0.36, 0.06, 0.02), cylinder(0.30, 0.4, 0.01).at(0.17, 0.1, -0.1), 0.01)
        place(mesh(moon, 'moon', cells=110, material=light))
        for x, y, size in (
            (0.2, 0.12, 0.13),
            (-0.3, 0.62, 0.08),
            (0.34, 0.56, 0.1),
            (0.3, -0.58, 0.08),
            (-0.32, -0.6, 0.1),
        ):
            place(mesh(prism(star(4, size, size * 0.36), 0.06, 0.01), 'star', cells=60, material=light), x, y, 0.03)
        return
    place(mesh(prism(star(8, 0.44, 0.335), 0.07, 0.02), 'star', cells=120, material=light), z=0.02)
    place(mesh(prism(star(8, 0.30, 0.23), 0.07, 0.02), 'star', cells=90, material=soft), z=0.045)
    place(mesh(prism(star(8, 0.16, 0.122), 0.07, 0.02), 'star', cells=70, material=light), z=0.07)
    for x in (-0.34, 0.34):
        for y in (-0.62, 0.62):
            place(mesh(prism(star(8, 0.13, 0.1), 0.06, 0.015), 'star', cells=60, material=light), x, y, 0.02)


def back(kind):
    """Lies in the xy plane, facing up."""
    rim, field, ornament_colour, soft = BACKS[kind]
    plate_of = lambda grow: [(x * grow, y * (1 - (1 - grow) * 0.7)) for x, y in CARD]
    plate(plate_of(1), 0.06, 0.02, flat(rim))
    place(plate(plate_of(0.86), 0.03, 0.01, flat(field)), z=0.03)
    pose(group(ornament, kind, flat(ornament_colour, rough=0.25), flat(soft, rough=0.25)), z=0.03)


def deck(kind):
    paper = flat('#fff8ee')
    for i, turn in enumerate((24, 12)):
        pose(group(back, kind), 0.16 - i * 0.08, -0.02, i * 0.07, (0, 0, -turn))
    place(plate(CARD, 0.05, 0.02, paper), z=0.14)
    pose(group(back, kind), z=0.2)


def main(out, *kinds):
    for kind in kinds or BACKS:
        scene.begin(100)
        pose(group(deck, kind), z=1, turn=(68, 10, 0))
        scene.lights(center=(0, 0, 1), radius=1.2)
        scene.camera(pitch=8, parallel=True, look=(0.04, 0, 0.96), scale=2.5)
        scene.shoot(f'{out}/cards-{kind}.png', 640)
