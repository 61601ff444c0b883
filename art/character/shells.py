"""Parts with an explicit mesh: sleeves with rings where they bend, and lids and mouths. These are small shells inside
the head, which rotate on their own bones and come out where the face shows them.
All angles are in degrees around an axis that points to the person's left.
"""

from dataclasses import dataclass

import numpy as np
from character.rig import ARM, FORE, HEAD, HEADAT, HEADSIZE, INDEX, LIDS, MOUTH, SHOULDER, UPPER, field, turn
from studio.solids import normals, vec

SHUT = 92
"""Rotation of a lid from open, hidden above the eye, to closed."""
MOUTHS = dict(smile=0, frown=95, gasp=185, grit=270)
"""Angle of each mouth around the bone; rotating back by it brings the mouth to the front."""
HALF = vec(0.046, 0.052)
"""Half width and half height of the area that a closed lid covers, in head units."""


@dataclass
class Shell:
    """An explicit mesh with its own texture area and skin weights."""

    points: np.ndarray
    uv: np.ndarray
    triangles: np.ndarray
    weights: np.ndarray


def grid(rows, columns):
    """Triangles of a rectangular grid whose points are listed row by row."""
    i = np.arange(rows * columns).reshape(rows, columns)
    a, b, c, d = (x.ravel() for x in (i[:-1, :-1], i[:-1, 1:], i[1:, 1:], i[1:, :-1]))
    return np.concatenate([np.stack([a, b, c], 1), np.stack([a, c, d], 1)])


def merge(shells):
    """Merges several shells."""
    starts = np.cumsum([0] + [len(s.points) for s in shells])
    triangles = np.concatenate([s.triangles + start for s, start in zip(shells, starts)])
    points, uv, weights = (np.concatenate([getattr(s, key) for s in shells]) for key in ('points', 'uv', 'weights'))
    return Shell(points, uv, triangles, weights)


def on_body(shell):
    """Converts from head units to the position on the body."""
    shell.points = (shell.points - HEAD) * HEADSIZE + HEADAT
    return shell


def only(bone, count):
    weights = np.zeros((count, len(INDEX)))
    weights[:, INDEX[bone]] = 1
    return weights


def depth(fn, x, y):
    """How far forward the surface is at these points of the face."""
    z = np.full(x.shape, 0.30)
    for _ in range(40):
        z -= fn(np.stack([x, y, z], 1)) * 0.9
    return z


def turned(points, centre, degrees):
    return (points - centre) @ turn((1, 0, 0), degrees).T + centre


def lid(fig, side):
    """A shell that closes over one eye, in its open position. Its radius follows the eye from the nose to the temple.
    """
    across, down = 11, 9
    s = np.linspace(-1, 1, across)
    x = fig.eye[0] + HALF[0] * s
    high = HALF[1] * np.sqrt(np.maximum(1 - s * s, 0.02))
    surface = lambda p: np.minimum(fig.face(p), fig.eyes(p))
    radius = np.zeros(across)
    for part in np.linspace(-1, 1, 9):
        y = LIDS[1] + high * part
        radius = np.maximum(radius, np.hypot(high * part, depth(surface, x, y) - LIDS[2]))
    radius += np.where(np.abs(s) > 0.99, -0.006, 0.003)
    low = -np.arcsin(np.clip(high / radius, 0, 1))
    t = np.linspace(0, 1, down - 1)[:, None]
    angle = np.concatenate(
        [low[None] + 0.03, low + (np.radians(62) - low) * t]
    )  # the first row is the rim's inner edge
    r = np.concatenate([(radius - 0.010)[None], np.tile(radius, (down - 1, 1))])
    points = np.stack([np.tile(x, (down, 1)), LIDS[1] + r * np.sin(angle), LIDS[2] + r * np.cos(angle)], 2)
    points = turned(points.reshape(-1, 3), LIDS, -SHUT)
    u, v = np.meshgrid(np.linspace(0, 1, across), np.linspace(0, 1, down))
    triangles = grid(down, across)
    if side < 0:
        points, triangles = points * vec(-1, 1, 1), triangles[:, ::-1]
    bone = f' {"L" if side > 0 else "R"} Lid'
    return Shell(points, np.stack([u.ravel(), v.ravel()], 1), triangles, only(bone, len(points)))


def outline(name, smile):
    """Half width, and functions for the upper and lower edge with x from -1 to 1."""
    w, y, opened, curve = smile['w'], smile['y'], smile['open'], smile['curve']
    arch = lambda x: np.sqrt(np.clip(1 - x * x, 0, 1))
    if name == 'smile':
        thick = max(opened, 0.004)
        return w + 0.003, lambda x: y - 0.001 + curve * x * x, lambda x: y - 0.007 + curve * x * x - thick * arch(x)
    if name == 'frown':
        return 0.038, lambda x: y + 0.003 - 0.019 * x * x, lambda x: y - 0.010 - 0.014 * x * x
    if name == 'gasp':
        return 0.027, lambda x: y + 0.011 * arch(x), lambda x: y - 0.006 - 0.034 * arch(x)
    return 0.046, lambda x: y + 0.011 * arch(x) ** 0.5, lambda x: y - 0.006 - 0.019 * arch(x) ** 0.5


def mouth(fig, name, smile):
    """One mouth, cut out along its outline, projected onto the face and rotated to its angle around the bone."""
    across, rows = 13, 4
    half, top, low = outline(name, smile)
    s = np.sin(np.linspace(-1, 1, across) * np.pi / 2)
    t = np.linspace(0, 1, rows)[:, None]
    y = (low(s) + (top(s) - low(s)) * t).ravel()
    x = np.tile(s * half, rows)
    points = np.stack([x, y, depth(fig.face, x, y) + 0.0035], 1)
    corner = list(MOUTHS).index(name)
    uv = (np.stack([x / 0.12 + 0.5, (y - smile['y'] + 0.016) / 0.08 + 0.5], 1) + (corner % 2, corner // 2)) / 2
    return Shell(turned(points, MOUTH, MOUTHS[name]), uv, grid(rows, across), only('mouth', len(points)))


def lids(fig):
    sides = (1,) if fig.o['patch'] else (1, -1)
    return on_body(merge([lid(fig, side) for side in sides]))


def close_lids(points):
    return turned(points, (LIDS - HEAD) * HEADSIZE + HEADAT, SHUT)


def lid_normals(surface, lids):
    """Normals with which a closed lid is shaded like the surface around it."""
    return normals(surface, close_lids(lids.points), 0.002) @ turn((1, 0, 0), SHUT)


def mouths(fig):
    return on_body(merge([mouth(fig, name, fig.smile) for name in MOUTHS]))


RINGS = UPPER + vec(-0.20, -0.16, -0.11, -0.075, -0.050, -0.028, -0.010, 0.008, 0.026, 0.048, 0.075, 0.11, 0.145)


def sleeves(fig):
    """Rings along the arm, denser at the elbow; a ball in the shoulder and a closed cuff."""
    around = 15
    end = UPPER + FORE - (0.032 if fig.o['gloves'] else 0.006 if fig.o['top'] == 'hoodie' else 0.010)
    along = np.concatenate([vec(-0.078, -0.070, -0.048, -0.015), RINGS, end - vec(0.050, 0.038, 0.018, 0.003, 0.002)])
    angle = np.linspace(0, 2 * np.pi, around)
    spoke = np.outer(np.cos(angle), (0, 0, 1)) + np.outer(np.sin(angle), np.cross((0, 0, 1), ARM))
    axis = np.repeat(SHOULDER + np.outer(along, ARM), around, 0)
    out = np.tile(spoke, (len(along), 1))
    r = np.full(len(axis), 0.13)
    for _ in range(30):
        r -= fig.sleeves(axis + out * r[:, None]) * 0.9
    r = np.maximum(r, 0.001)
    r[:around], r[-around:] = 0, 0.030
    points = axis + out * r[:, None]
    u, v = np.meshgrid(np.linspace(0, 1, around), (along - along[0]) / (along[-1] - along[0]))
    triangles = grid(len(along), around)
    uv = np.stack([v.ravel(), u.ravel()], 1)
    halves = []
    for side in (1, -1):
        place = points * vec(side, 1, 1)
        halves.append(Shell(place, uv, triangles[:, ::-side], field(fig, place, 'arm')))
    return merge(halves)


def unrolled(points):
    """The mouth that each point belongs to, and the point's position when that mouth is in front."""
    away = points - MOUTH
    angle = np.degrees(np.arctan2(-away[:, 1], away[:, 2]))
    places = np.array(list(MOUTHS.values()))
    which = np.abs((angle[:, None] - places + 180) % 360 - 180).argmin(1)
    front = np.zeros_like(points)
    for number, degrees in enumerate(places):
        mine = which == number
        front[mine] = turned(points[mine], MOUTH, -degrees)
    return which, front
