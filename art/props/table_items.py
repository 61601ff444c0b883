"""The things that players of the table arena use: one node for each kind of item.

blender -b -P art/run.py -- props/table_items.py OUT
"""

import numpy as np
from props import toy_model
from props.toy_model import Part
from studio.shapes import box, capsule, carve, cylinder, ellipsoid, melt, prism, sphere, torus

# Built with y upwards and the front towards z; the owner sits in front. Each stands on y = 0, at most 0.06 wide to each
# side and 0.09 high.
AS_BUILT = (np.eye(3), np.zeros(3))
WHOLE = dict(low=(-0.07, -0.01, -0.05), high=(0.07, 0.1, 0.05))

RED, CREAM, GOLD, TURQUOISE, PLUM = '#f0434a', '#fff0d2', '#ffc233', '#19b8c4', '#8a4fc4'


def upright(shape, y=0.0):
    """Stands a shape that is built along z."""
    return shape.turn(x=-90).at(0, y)


def foot(colour=GOLD):
    return Part(upright(cylinder(0.026, 0.011, 0.004)), colour=colour, step=0.0062, **WHOLE)


def life():
    lobe = capsule((0.0165, 0.062, 0), (0.0, 0.026, 0), 0.0215, 0.0125).mirror()
    return [foot(), Part(lobe, colour=RED, step=0.0066, **WHOLE)]


def peek():
    """A magnifying glass."""
    ring = torus(0.027, 0.0068).at(0.006, 0.058)
    glass = ellipsoid(0.025, 0.025, 0.006).at(0.006, 0.058)
    handle = capsule((-0.016, 0.033, 0), (-0.034, 0.010, 0), 0.0082, 0.0098)
    return [
        Part(ring, colour=GOLD, step=0.006, **WHOLE),
        Part(glass, colour='#a8f0f5', step=0.0072, **WHOLE),
        Part(handle, colour=PLUM, step=0.0066, **WHOLE),
    ]


def shell(x, lean=0.0, y=0.0):
    """A cartridge: gold below, red above."""
    base = upright(cylinder(0.0165, 0.016, 0.003))
    body = melt(upright(cylinder(0.0138, 0.05, 0.004), 0.012), sphere(0.0138).at(0, 0.06), 0.006)
    place = lambda shape: shape.turn(z=lean).at(x, y)
    return [
        Part(place(base), colour=GOLD, step=0.0058, **WHOLE),
        Part(place(body), colour=RED, step=0.0066, **WHOLE),
    ]


def eject():
    """A cartridge that jumps out of its chamber."""
    chamber = carve(upright(cylinder(0.03, 0.022, 0.005)), upright(cylinder(0.018, 0.05, 0.002), 0.008), 0.003)
    return [Part(chamber, colour=TURQUOISE, step=0.0062, **WHOLE), *shell(0.006, -24, 0.016)]


def skip():
    """A raised hand."""
    palm = melt(box(0.04, 0.034, 0.018, 0.008).at(0, 0.036), capsule((0, 0.01, 0), (0, 0.03, 0), 0.0125), 0.008)
    fingers = [capsule((x, 0.048, 0), (x * 1.25, top, 0), 0.0064) for x, top in FINGERS]
    thumb = capsule((0.016, 0.030, 0), (0.036, 0.050, 0), 0.0072)
    return [foot(PLUM), Part(melt(palm, *fingers, thumb, 0.002), colour=CREAM, step=0.0058, **WHOLE)]


FINGERS = ((-0.0175, 0.070), (-0.006, 0.079), (0.006, 0.080), (0.0175, 0.074))


def double():
    return [*shell(-0.021), *shell(0.021)]


def invert():
    """Two arrows that chase each other."""
    parts = []
    for turn, colour in ((0, TURQUOISE), (180, GOLD)):
        half = carve(torus(0.029, 0.0078), box(0.1, 0.06, 0.1, 0.001).at(0, -0.028), 0.002)
        head = prism([(-0.019, 0), (0.019, 0), (0, -0.025)], 0.0165, 0.004).at(0.029, 0.004)
        arrow = melt(half, head, 0.003).turn(z=turn).at(0, 0.046)
        parts.append(Part(arrow, colour=colour, step=0.0062, **WHOLE))
    return [foot(PLUM), *parts]


ITEMS = {'life': life, 'peek': peek, 'eject': eject, 'skip': skip, 'double': double, 'invert': invert}
GLOW = dict(life='#5a1216', peek='#5a4a18', eject='#16383a', skip='#a08a70', double='#4a2212', invert='#123a38')


def main(out):
    models = {}
    for name, build in ITEMS.items():
        models[name] = toy_model.toy(build(), AS_BUILT, up=(0, 1, 0), reach=0.02)
        models[name].glow = GLOW[name]
    toy_model.write(f'{out}/items.glb', models)
