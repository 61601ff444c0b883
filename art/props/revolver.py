"""The revolver of the table arena: a fat vinyl toy that lies on its side.

blender -b -P art/run.py -- props/revolver.py OUT
"""

import numpy as np
from props import toy_model
from props.toy_model import Part
from studio.outlines import star
from studio.shapes import capsule, carve, cylinder, lathe, melt, prism, sphere, torus

# Built with the barrel along x and its top towards y. The hands of all characters rely on where muzzle and grip end up.
AXES = np.array([[0.516, 0, 0.857], [0.857, 0, -0.516], [0, 1, 0]])
OFFSET = np.array([0, 0.0185, 0])
BARREL = 0.040
"""Height of the barrel's axis."""
MUZZLE = 0.183

TURQUOISE, CREAM, GOLD, PLUM = '#12b5bd', '#fff0d2', '#ffc233', '#6b3a78'


def along(shape, x, y=BARREL):
    """Lays a shape that stands on z = 0 along the barrel, with its base at x."""
    return shape.turn(y=90).at(x, y)


def parts():
    bore = along(cylinder(0.0125, 0.03, 0.003), MUZZLE - 0.022)
    barrel = melt(
        along(cylinder(0.0215, 0.128, 0.006), 0.03),
        capsule((0.03, BARREL - 0.018, 0), (0.145, BARREL - 0.018, 0), 0.0105),
        0.008,
    )
    bell = carve(
        along(lathe([(0, 0), (0.023, 0), (0.0298, 0.014), (0.0298, 0.026), (0, 0.026)], 0.008), MUZZLE - 0.026),
        bore,
        0.004,
    )
    frame = melt(
        along(cylinder(0.034, 0.026, 0.010), -0.066, 0.034),
        capsule((-0.055, 0.066, 0), (0.045, 0.066, 0), 0.0095),
        capsule((-0.055, -0.002, 0), (0.045, 0.006, 0), 0.0105),
        capsule((-0.066, 0.030, 0), (-0.094, 0.018, 0), 0.024, 0.019),
        0.012,
    )
    guard = torus(0.0215, 0.0058).at(-0.040, -0.022)
    drum = along(cylinder(0.0385, 0.076, 0.010), -0.040, 0.034)
    flute = capsule((0.002, 0.0450, 0), (0.06, 0.0450, 0), 0.0135)
    for turn in range(0, 360, 60):
        drum = carve(drum, flute.turn(x=turn + 30).at(0, 0.034), 0.004)
    grip = melt(
        capsule((-0.090, 0.018, 0), (-0.112, -0.018, 0), 0.0195, 0.0200),
        capsule((-0.112, -0.018, 0), (-0.1225, -0.048, 0), 0.0200, 0.0237),
        0.012,
    )
    medal = prism(star(8, 0.0125, 0.0095), 0.048, 0.003).at(-0.116, -0.026)
    hammer = melt(
        capsule((-0.074, 0.055, 0), (-0.090, 0.066, 0), 0.007), sphere(0.0092).at(-0.0955, 0.0665), 0.006
    )
    trigger = capsule((-0.040, -0.004, 0), (-0.046, -0.026, 0), 0.0062, 0.0052)
    sight = sphere(0.0085).at(0.144, 0.065)
    whole = dict(low=(-0.17, -0.09, -0.05), high=(0.2, 0.1, 0.05))
    return [
        Part(barrel, colour=TURQUOISE, step=0.0078, **whole),
        Part(bell, colour=GOLD, step=0.0046, **whole),
        Part(along(cylinder(0.0140, 0.012, 0.002), MUZZLE - 0.031), colour=PLUM, step=0.004, **whole),
        Part(frame, colour=TURQUOISE, step=0.0060, **whole),
        Part(guard, colour=TURQUOISE, step=0.0042, **whole),
        Part(drum, colour=GOLD, step=0.0046, **whole),
        Part(grip, colour=CREAM, step=0.0074, **whole),
        Part(medal, colour=GOLD, step=0.0028, **whole),
        Part(hammer, colour=GOLD, step=0.0046, **whole),
        Part(trigger, colour=GOLD, step=0.0046, **whole),
        Part(sight, colour=GOLD, step=0.0046, **whole),
    ]


def main(out):
    revolver = toy_model.toy(parts(), (AXES, OFFSET), up=(0, 1, 0), reach=0.03)
    toy_model.write(f'{out}/gun.glb', {'Revolver': revolver})
