"""Shop pictures of the card backs: a small deck whose top card shows its back.
    blender -b --python-exit-code 1 -P decks.py -- OUT [default | royal | midnight]"""
import os, sys; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import studio as st
from parts import group, place, plate, pose
from sdf import *
from suits import CARD

BACKS = {   # rim, field, ornament, inner ornament
    'default': ('#fffdf8', '#2d7fe0', '#fffdf8', '#7cc4ff'),
    'royal': ('#ffc62e', '#a31f4d', '#ffc62e', '#ff7a6a'),
    'midnight': ('#8f9df0', '#1d1a52', '#dfe6ff', '#6a6be0'),
}


def flat(colour, **look):
    return st.toy(colour, None, **(dict(rough=.45, coat=.3, glow=.08) | look))


def ornament(kind, light, soft):
    """Stars for the bright backs; moon and stars for the dark one."""
    if kind == 'midnight':
        moon = carve(cyl(.36, .06, .02), cyl(.30, .4, .01).at(.17, .1, -.1), .01)
        place(mesh(moon, 'moon', n=110, mat=light))
        for x, y, size in ((.2, .12, .13), (-.3, .62, .08), (.34, .56, .1), (.3, -.58, .08), (-.32, -.6, .1)):
            place(mesh(prism(star(4, size, size * .36), .06, .01), 'star', n=60, mat=light), x, y, .03)
        return
    place(mesh(prism(star(8, .44, .335), .07, .02), 'star', n=120, mat=light), z=.02)
    place(mesh(prism(star(8, .30, .23), .07, .02), 'star', n=90, mat=soft), z=.045)
    place(mesh(prism(star(8, .16, .122), .07, .02), 'star', n=70, mat=light), z=.07)
    for x in (-.34, .34):
        for y in (-.62, .62):
            place(mesh(prism(star(8, .13, .1), .06, .015), 'star', n=60, mat=light), x, y, .02)


def back(kind):
    """Lies in x and y and looks up."""
    rim, field, ornament_colour, soft = BACKS[kind]
    plate_of = lambda grow: [(x * grow, y * (1 - (1 - grow) * .7)) for x, y in CARD]
    plate(plate_of(1), .06, .02, flat(rim))
    place(plate(plate_of(.86), .03, .01, flat(field)), z=.03)
    pose(group(ornament, kind, flat(ornament_colour, rough=.25), flat(soft, rough=.25)), z=.03)


def deck(kind):
    paper = flat('#fff8ee')
    for i, turn in enumerate((24, 12)):
        pose(group(back, kind), .16 - i * .08, -.02, i * .07, (0, 0, -turn))
    place(plate(CARD, .05, .02, paper), z=.14)
    pose(group(back, kind), z=.2)


if __name__ == '__main__':
    out, *kinds = sys.argv[sys.argv.index('--') + 1:]
    for kind in kinds or BACKS:
        st.begin(200)
        pose(group(deck, kind), z=1, r=(68, 10, 0))
        st.lights(center=(0, 0, 1), radius=1.2)
        st.camera(pitch=8, ortho=True, look=(.04, 0, .96), scale=2.5)
        st.shoot(f'{out}/cards-{kind}.png', 256)
