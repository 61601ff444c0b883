"""Faces for players without a photo: people and animals in one style.
blender -b -P art/run.py -- avatars/faces.py [out folder] [1 2 17 support default ...]
"""

from avatars.animals import animal, ANIMALS
from avatars.face_parts import eyes, smile, solid
from avatars.people import HEAD, PEOPLE, person
from studio import finishing, scene
from studio.shapes import ellipsoid, tube

GROUND = dict(
    sky=('#2d9be0', '#7fdcff'),
    sun=('#f59a24', '#ffdf6b'),
    rose=('#e8557f', '#ffa9b8'),
    leaf=('#3fa65a', '#a9e878'),
    violet=('#7b56d0', '#c3a4ff'),
    turq=('#0f93a8', '#6fe9de'),
    sand=('#c98556', '#f7d3a0'),
    night=('#283c86', '#5f86dc'),
)


# ---------------------------------------------------------------- pictures
def support():
    """Avatar of the support account: a friendly face with a headset."""
    person('light', 'quiff', 'brown', '#15b6d8', 'phones')
    solid(tube([(-0.90, -0.1, -0.2), (-0.78, -0.62, -0.50), (-0.36, -0.86, -0.52)], 0.035, 0.05), '#2b4fa8', 90)
    solid(ellipsoid(0.11, 0.08, 0.075).at(-0.32, -0.88, -0.51), '#26264f', 40)


def unknown():
    """Default avatar: a plain pale figure."""
    pale = '#e4f3ff'
    solid(HEAD, pale, 130, glow=0.3)
    solid(ellipsoid(1.05, 0.62, 0.72).at(0, 0.1, -1.58), pale, glow=0.3)
    eyes(size=0.9)
    smile(line='#3f6fae')


def picture(name, path):
    scene.begin(96)
    number = int(name) - 1 if name.isdigit() else None
    if name == 'support':
        support()
        ground = 'night'
    elif name == 'default':
        unknown()
        ground = 'sky'
    elif number % 2 == 0:
        skin, style, colour, cloth, ground, extras = PEOPLE[number // 2]
        person(skin, style, colour, cloth, extras)
    else:
        fur, muzzle, ear, lining, ground, extras = ANIMALS[number // 2]
        animal(fur, muzzle, ear, lining, extras)
    tall = number is not None and (
        ANIMALS[number // 2][2] in ('long', 'pointed', 'big', 'leaf') if number % 2 else PEOPLE[number // 2][1] == 'bun'
    )
    scene.lights(center=(0, 0, -0.1), radius=1.3)
    scene.camera(pitch=3, yaw=-10, lens=100, look=(0, 0, 0.22 if tall else 0.06), scale=2.75 if tall else 2.45)
    scene.shoot(path, 512, finish=finishing.stage(*GROUND[ground], star=0, glow=0.12), oversample=1)


def main(out, *names):
    for name in names or [*map(str, range(1, 41)), 'support', 'default']:
        picture(name, f'{out}/face-{name}.png')
