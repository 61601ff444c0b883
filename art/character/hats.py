"""Headgear: a shape and its colours, both in head units.
The rim of a hat lies on a plane that rises towards the face; `figure.rim` is the height above it.
"""

from collections.abc import Callable
from dataclasses import dataclass

import numpy as np
from studio.solids import capsule, carve, common, ellipsoid, length, melt, tube, unit, vec


def rgb(colour):
    return np.array([int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)])


def on(colour, other, distance, soft=0.0012):
    """Uses the other colour where the distance is negative."""
    inside = np.clip(0.5 - distance / soft / 2, 0, 1)[:, None]
    return colour + (np.asarray(other) - colour) * inside


def plain(paint, p):
    return np.tile(paint.c['hat'], (len(p), 1))


@dataclass
class Hat:
    shape: Callable
    colour: Callable = plain
    covers: bool = True
    """Hides the hair above the rim."""
    triangles: int = 800
    flat: bool = False
    """True when the texture can be projected from the front."""
    droop: float = 0.0
    """Slope of the brim towards its edge; hair ends below it."""


def shell(fig, p, gap, opening=None, low=1.33):
    """A hood around the skull, with an opening for the face."""
    d = common(fig.skull(p) - gap, low - p[:, 1] - 0.25 * np.maximum(-p[:, 2], 0), 0.03)
    return carve(d, ellipsoid(p, (0, 1.448, 0.21), opening), 0.02) if opening else d


def brim(fig, p, radius, thick=0.012, droop=0.0, sides=0.0):
    """A round brim; it can slope down towards its edge or curl up at the sides."""
    r = length(p * vec(1, 0, 0.94) - vec(0, 0, -0.012))
    t = fig.rim(p) + droop * np.maximum(r - 0.2, 0) - sides * p[:, 0] ** 2
    x, y = r - radius + thick, np.abs(t) - thick * 0.4
    return (np.minimum(np.maximum(x, y), 0) + np.hypot(np.maximum(x, 0), np.maximum(y, 0)) - thick * 0.6) * 0.9


# --- felt cap of the wrestler ---------------------------------------------
def felt(fig, p):
    """Round felt cap with a rolled rim."""
    t = fig.rim(p)
    d = common(fig.skull(p) - 0.040, -t, 0.03)
    d = common(d, p[:, 1] - 1.730, 0.07)
    roll = np.hypot(common(fig.skull(p) - 0.034, -fig.skull(p) + 0.022, 0.004), t) - 0.024
    return melt(d, roll, 0.034)


def felt_colour(paint, p):
    c = plain(paint, p)
    return on(c, c * 0.80, paint.f.rim(p) - 0.021, 0.004)


# --- sailor, cook ---------------------------------------------------------
def sailor(fig, p):
    """Stiff band and a wide flat top."""
    t = fig.rim(p)
    band = common(common(fig.skull(p) - 0.032, -t - 0.012, 0.012), p[:, 1] - 1.690, 0.012)
    top = ellipsoid(p, (0, 1.690, -0.020), (0.262, 0.052, 0.252))
    return melt(melt(band, top, 0.04), ellipsoid(p, (0, 1.748, -0.02), 0.024), 0.008)


def sailor_colour(paint, p):
    t = paint.f.rim(p)
    c = on(plain(paint, p), paint.c['trim'], t - 0.052)
    c = on(c, paint.c['accent'], np.abs(t - 0.030) - 0.006)
    return on(c, paint.c['over'], ellipsoid(p, (0, 1.752, -0.02), 0.027))


def toque(fig, p):
    """A cook's cap: band below, five soft lobes above."""
    d = common(fig.skull(p) - 0.034, np.abs(fig.rim(p) - 0.026) - 0.042, 0.014)
    d = melt(d, ellipsoid(p, (0, 1.735, -0.02), (0.185, 0.085, 0.180)), 0.02)
    for i in range(6):
        a = np.pi / 3 * i + 0.52
        d = melt(d, ellipsoid(p, (0.145 * np.sin(a), 1.735, -0.02 + 0.14 * np.cos(a)), (0.088, 0.088, 0.088)), 0.022)
    return d


def toque_colour(paint, p):
    return on(plain(paint, p), paint.c['accent'], np.abs(paint.f.rim(p) - 0.010) - 0.010)


# --- hats with a brim -----------------------------------------------------
def straw(fig, p):
    crown = common(common(fig.skull(p) - 0.036, -fig.rim(p), 0.02), p[:, 1] - 1.722, 0.05)
    return melt(crown, brim(fig, p, 0.375, 0.016, droop=0.30), 0.016)


def straw_colour(paint, p):
    c = plain(paint, p)
    r = length(p * vec(1, 0, 1))
    weave = 0.5 + 0.5 * np.sin(r * 190) * np.sin(np.arctan2(p[:, 0], p[:, 2]) * 40)
    c = c * (0.90 + 0.12 * weave)[:, None]
    return on(c, paint.c['accent'], np.maximum(np.abs(paint.f.rim(p) - 0.038) - 0.020, r - 0.262))


def safari(fig, p):
    """High round helmet hat of an explorer."""
    crown = common(common(fig.skull(p) - 0.046, -fig.rim(p), 0.02), p[:, 1] - 1.765, 0.06)
    d = melt(crown, brim(fig, p, 0.305, 0.017, droop=0.45), 0.02)
    return melt(d, ellipsoid(p, (0, 1.742, -0.012), 0.024), 0.01)


def safari_colour(paint, p):
    c = plain(paint, p)
    seam = np.minimum(np.abs(p[:, 0]), np.abs(p[:, 2] + 0.012)) - 0.003
    c = on(c, c * 0.78, np.maximum(seam, 0.07 - paint.f.rim(p)))
    return on(c, paint.c['accent'], np.maximum(np.abs(paint.f.rim(p) - 0.035) - 0.019, length(p * vec(1, 0, 1)) - 0.27))


def fedora(fig, p):
    t = fig.rim(p)
    crown = common(common(fig.skull(p) - 0.040, -t, 0.02), p[:, 1] - 1.735 - 0.10 * p[:, 2], 0.04)
    crown = carve(crown, ellipsoid(p, (0, 1.765, -0.01), (0.045, 0.055, 0.150)), 0.03)
    return melt(crown, brim(fig, p, 0.325, 0.015, droop=0.10, sides=0.55), 0.016)


def fedora_colour(paint, p):
    band = np.maximum(np.abs(paint.f.rim(p) - 0.036) - 0.022, length(p * vec(1, 0, 1)) - 0.262)
    return on(plain(paint, p), paint.c['accent'], band)


# --- helmets --------------------------------------------------------------
def fire(fig, p):
    """Firefighter's helmet: comb over the top, badge in front, brim long at the neck."""
    t = fig.rim(p)
    d = common(fig.skull(p) - 0.046, -t, 0.02)
    ridge = common(common(np.abs(p[:, 0]) - 0.020, fig.skull(p) - 0.074, 0.014), 0.060 - t, 0.03)
    back = length((p - vec(0, 0, -0.07)) * vec(1, 0, 0.86)) - 0.318
    slope = np.abs(t + 0.35 * np.maximum(length(p * vec(1, 0, 1)) - 0.2, 0)) - 0.013
    d = melt(melt(d, ridge, 0.016), common(back, slope, 0.014), 0.016)
    return melt(d, ellipsoid(p, fig.on(0, 36, 0.050), (0.058, 0.066, 0.026)), 0.008)


def fire_colour(paint, p):
    fig = paint.f
    c = on(plain(paint, p), paint.c['accent'], common(np.abs(p[:, 0]) - 0.022, 0.054 - fig.skull(p), 0.002))
    c = on(c, paint.c['accent'], ellipsoid(p, fig.on(0, 36, 0.050), (0.062, 0.070, 0.034)))
    return on(c, paint.c['over'], ellipsoid(p, fig.on(0, 36, 0.070), (0.030, 0.036, 0.030)))


def guard(fig, p):
    """Padded headgear of a boxer."""
    d = shell(fig, p, 0.040, (0.128, 0.135, 0.16), 1.30)
    pad = common(np.abs(fig.skull(p) - 0.042) - 0.020, np.abs(fig.rim(p) - 0.012) - 0.040, 0.02)
    d = melt(d, common(pad, -p[:, 2] + 0.03, 0.02), 0.02)
    return melt(d, ellipsoid(side(p), (0.212 * fig.o['headw'], 1.43, 0.02), (0.044, 0.075, 0.062)), 0.02)


def side(p):
    return np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)


def guard_colour(paint, p):
    c = on(plain(paint, p), paint.c['accent'], np.maximum(np.abs(paint.f.rim(p) - 0.012) - 0.016, 0.03 - p[:, 2]))
    return on(c, paint.c['accent'], np.maximum(np.abs(p[:, 0]) - 0.022, 0.075 - paint.f.rim(p)))


def space(fig, p):
    """Round helmet with an open visor and ear pieces."""
    d = shell(fig, p, 0.066, (0.158, 0.150, 0.20), 1.27)
    return melt(d, ellipsoid(side(p), (0.262 * fig.o['headw'], 1.45, -0.01), (0.040, 0.070, 0.070)), 0.012)


def space_rim(fig, p):
    """The thick ring around the visor, and the lamps on the ears."""
    ring = np.hypot(ellipsoid(p, (0, 1.448, 0.21), (0.164, 0.156, 0.21)), fig.skull(p) - 0.064) - 0.021
    ring = common(ring, 0.02 - p[:, 2], 0.01)
    return np.minimum(ring, ellipsoid(side(p), (0.300 * fig.o['headw'], 1.45, -0.01), (0.020, 0.045, 0.045)))


def plume(fig, p, extra=0.0):
    """A feather that leans to the side, so that it is seen from the front."""
    top = fig.on(180, 84, 0.02)
    path = [(0, 0, 0), (-0.050, 0.070, -0.02), (-0.150, 0.085, -0.04), (-0.250, 0.020, -0.06), (-0.285, -0.085, -0.06)]
    return tube(p, [top + vec(*step) for step in path], [0.026, 0.050, 0.062, 0.050, 0.010], 0.02) - extra


def visor(fig, p):
    """Pushed up over the forehead, with a pointed front."""
    reach = 0.135 - 0.38 * np.abs(p[:, 0])
    d = common((fig.skull(p) - reach) * 0.9, np.abs(fig.rim(p) - 0.056) - 0.050, 0.014)
    return common(d, 0.03 - p[:, 2], 0.02)


def knight(fig, p):
    """Steel helmet with its visor pushed up and a plume."""
    d = melt(shell(fig, p, 0.044, (0.148, 0.140, 0.19), 1.30), visor(fig, p), 0.01)
    d = melt(d, ellipsoid(side(p), (0.240 * fig.o['headw'], 1.500, 0.0), 0.040), 0.012)
    return melt(d, plume(fig, p), 0.012)


def knight_colour(paint, p):
    fig = paint.f
    c = plain(paint, p)
    opening = np.abs(ellipsoid(p, (0, 1.448, 0.21), (0.148, 0.140, 0.19)) - 0.008) - 0.011
    c = on(c, paint.c['accent'], np.maximum(opening, 0.02 - p[:, 2]))
    c = on(c, c * 1.28, visor(fig, p) - 0.004)
    slot = np.maximum(np.abs(fig.rim(p) - 0.060) - 0.015, np.abs(np.abs(p[:, 0]) - 0.072) - 0.046)
    c = on(c, c * 0.16, np.maximum(slot, 0.055 - fig.skull(p)))
    c = on(c, paint.c['accent'], ellipsoid(side(p), (0.245 * fig.o['headw'], 1.500, 0.0), 0.043))
    return on(c, paint.c['over'], plume(fig, p, 0.010))


# --- cloth ----------------------------------------------------------------
def bandana(fig, p):
    """Tied at the side, with two loose ends."""
    d = common(fig.skull(p) - 0.030, -fig.rim(p) - 0.012, 0.016)
    knot = fig.on(128, 22, 0.035)
    d = melt(d, ellipsoid(p, knot, 0.036), 0.012)
    for end in (vec(0.055, -0.11, -0.035), vec(-0.015, -0.13, -0.055)):
        d = melt(d, capsule(p, knot, knot + end, 0.017, 0.030, (vec(0.5, 0, -1), 0.5)), 0.01)
    return d


def bandana_colour(paint, p):
    u, v = np.arctan2(p[:, 0], p[:, 2]) * 0.2, paint.f.rim(p)
    dots = np.hypot((u / 0.07 + 0.5 * (np.floor(v / 0.055) % 2)) % 1 - 0.5, (v / 0.055) % 1 - 0.5) - 0.20
    return on(plain(paint, p), paint.c['cords'], dots, 0.04)


def wraps(fig, p):
    """Loose bandages over a wrapped head; one end hangs at the back."""
    d = fig.skull(p) - 0.010
    for height, lean, twist in ((1.605, 0.20, 0.22), (1.655, -0.15, -0.25), (1.345, -0.14, 0.12)):
        plane = p[:, 1] - height - lean * p[:, 2] - twist * p[:, 0]
        d = melt(d, common(fig.skull(p) - 0.030, np.abs(plane) - 0.030, 0.014), 0.004)
    d = common(d, np.maximum(0.026 - fig.skull(p), -1), 0.002) if fig.o['hair'] else d
    loose = [fig.on(150, 20, 0.02), fig.on(152, 0, 0.06), fig.on(148, -25, 0.05), fig.on(144, -42, 0.09)]
    return melt(
        carve(d, ellipsoid(p, (0, 1.44, 0.24), (0.17, 0.075, 0.2)), 0.01),
        tube(p, loose, [0.02, 0.026, 0.026, 0.014]),
        0.01,
    )


def jewels(fig, p):
    """Earrings, and a ring around the ponytail."""
    c = fig.on(180, 32, 0.055)
    n = unit(fig.on(180, 32, 0.1) - c)
    q = p - c
    t = q @ n
    ring = np.hypot(length(q - np.outer(t, n)) - 0.050, t) - 0.017
    return np.minimum(ellipsoid(side(p), (0.214 * fig.o['headw'], 1.366, 0.004), 0.017), ring)


def headphones(fig, p):
    """A band over the head and a padded cup on each ear."""
    band = np.hypot(fig.skull(p) - 0.070, np.maximum(np.abs(p[:, 2] + 0.012) - 0.016, 0)) - 0.015
    band = common(band, 1.44 - p[:, 1], 0.01)
    cup = ellipsoid(side(p), (0.250 * fig.o['headw'], 1.432, -0.010), (0.046, 0.076, 0.068))
    return melt(band, cup, 0.014)


def headphones_colour(paint, p):
    plate = ellipsoid(side(p), (0.302 * paint.f.o['headw'], 1.432, -0.010), (0.030, 0.044, 0.040))
    pad = np.abs(p[:, 0]) - 0.232 * paint.f.o['headw']
    c = on(plain(paint, p), rgb('#5b6390'), np.maximum(pad, p[:, 1] - 1.50))
    return on(c, paint.c['accent'], plate)


HATS = {
    'felt': Hat(felt, felt_colour, triangles=700, flat=True),
    'sailor': Hat(sailor, sailor_colour),
    'toque': Hat(toque, toque_colour),
    'straw': Hat(straw, straw_colour, triangles=1100, droop=0.30),
    'safari': Hat(safari, safari_colour, triangles=1000, droop=0.45),
    'fedora': Hat(fedora, fedora_colour, triangles=1100, droop=0.10),
    'fire': Hat(fire, fire_colour, triangles=1200, droop=0.35),
    'guard': Hat(guard, guard_colour, triangles=1300),
    'space': Hat(space, triangles=1300),
    'knight': Hat(knight, knight_colour, triangles=2000),
    'bandana': Hat(bandana, bandana_colour, triangles=900),
    'wraps': Hat(wraps, triangles=1300),
    'headphones': Hat(headphones, headphones_colour, covers=False, triangles=800),
    'jewels': Hat(jewels, covers=False, triangles=700, flat=True),
}
