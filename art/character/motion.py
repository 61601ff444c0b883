"""Builds clips from poses, interpolation and facial expressions.
Arms are given by the position of the wrist (chest space, left side; the right side mirrors it), feet by how far the
ball of the foot moved. `plant` 1 keeps a hand at its place in model space, whatever the chest does.
"""

import copy

import numpy as np
from character.rig import turn
from character.shells import MOUTHS, SHUT
from studio.patterns import smooth_step

ARMDOWN = dict(
    hand=(0.305, 0.668, 0.035),
    elbow=(0.5, 0, -1),
    fingers=(0.06, -1, 0.12),
    back=(1, 0.05, 0.10),
    curl=18,
    lift=0,
    plant=0,
)
LEG = dict(foot=(0, 0, 0), step=(0, 6), knee=(0.12, 0, 1))
STAND = dict(
    move=(0, -0.004, 0),
    pelvis=(0, 0, 0),
    spine=(0, 0, 0),
    chest=(-2, 0, 0),
    neck=(2, 0, 0),
    head=(0, 0, 0),
    L={**ARMDOWN, **LEG},
    R={**ARMDOWN, **LEG},
)
BODY = ('move', 'pelvis', 'spine', 'chest', 'neck', 'head')
LIMBS = dict(hand=3, elbow=3, fingers=3, back=3, curl=1, lift=1, plant=1, foot=3, step=2, knee=3)


def pose(base, **changes):
    """Returns a changed copy; L, R and LR (both sides) take only the values that differ."""
    p = copy.deepcopy(base)
    for key, value in changes.items():
        if key in ('L', 'R', 'LR'):
            for side in key:
                p[side].update(value)
        else:
            p[key] = value
    return p


def add(p, **changes):
    """Adds to the pose's values: add(p, head=(0, 5, 0), R=dict(hand=(0, .1, 0)))."""
    p = copy.deepcopy(p)
    for key, value in changes.items():
        if key in ('L', 'R', 'LR'):
            for side in key:
                for name, more in value.items():
                    p[side][name] = np.add(p[side][name], more)
        else:
            p[key] = np.add(p[key], value)
    return p


def flat(p):
    limbs = [np.ravel(p[side][key]) for side in 'LR' for key in LIMBS]
    return np.concatenate([np.ravel(p[key]) for key in BODY] + limbs).astype(float)


def full(values):
    cuts = np.cumsum([3] * len(BODY) + list(LIMBS.values()) * 2)[:-1]
    parts = iter(np.split(values, cuts))
    p = {key: next(parts) for key in BODY}
    for side in 'LR':
        p[side] = {key: next(parts) if size > 1 else next(parts)[0] for key, size in LIMBS.items()}
    return p


def curve(times, values, loop=None):
    """Smooth curve through (time, value) keys; loop = period."""
    t = np.array(times, float)
    v = np.array(values, float)
    if loop:
        t = np.concatenate([t[-2:] - loop, t, t[:2] + loop])
        v = np.concatenate([v[-2:], v, v[:2]])
    m = np.zeros_like(v)
    dt = np.diff(t)[:, None]
    d = np.diff(v, axis=0) / dt
    m[1:-1] = (d[:-1] * dt[1:] + d[1:] * dt[:-1]) / (dt[1:] + dt[:-1])
    m[1:-1][(d[:-1] * d[1:]) <= 0] = 0  # no overshoot at turning points

    def at(x):
        i = int(np.clip(np.searchsorted(t, x, side='right') - 1, 0, len(t) - 2))
        h = t[i + 1] - t[i]
        u = np.clip((x - t[i]) / h, 0, 1)
        return (
            v[i] * (1 + 2 * u) * (1 - u) ** 2
            + m[i] * h * u * (1 - u) ** 2
            + v[i + 1] * u * u * (3 - 2 * u)
            + m[i + 1] * h * u * u * (u - 1)
        )

    return at


def keys(*ks, loop=None):
    c = curve([k[0] for k in ks], [flat(k[1]) for k in ks], loop)
    return lambda t: full(c(t))


def wave(t, period, lag=0.0):
    return np.sin(2 * np.pi * (t / period - lag))


# --- faces: left lid, right lid (0 open, 1 closed); both brows up; both brows' inner ends up (degrees); mouth
FACES = dict(
    calm=(0.10, 0.10, 0, 0, 0, 0, 'smile'),
    happy=(0.0, 0.0, 6, 6, 3, 3, 'smile'),
    proud=(0.30, 0.30, 8, 2, 0, -6, 'smile'),
    wink=(1.0, 0.0, -3, 9, -4, 3, 'smile'),
    wary=(0.28, 0.28, -3, 5, -8, 0, 'frown'),
    worried=(0.0, 0.0, 6, 6, 17, 17, 'frown'),
    afraid=(0.0, 0.0, 12, 12, 14, 14, 'gasp'),
    grim=(0.34, 0.34, -6, -6, -16, -16, 'grit'),
    flinch=(0.95, 0.95, -6, -6, 8, 8, 'grit'),
    hurt=(0.0, 0.0, 12, 12, 16, 16, 'gasp'),
    gone=(1.0, 1.0, 3, 3, 14, 14, 'frown'),
    out=(1.0, 1.0, 6, 6, 10, 10, 'gasp'),
)


def acting(*faces, blinks=(), loop=None, ease=0.11):
    """faces: (time, name). A face begins at its time and is complete `ease` seconds later; the mouth changes at once.
    """
    keyed = [(0.0, face) if isinstance(face, str) else face for face in faces]

    def at(t):
        t = t % loop if loop else t
        index = max((i for i, (start, _) in enumerate(keyed) if start <= t + 1e-6), default=0)
        start, name = keyed[index]
        before = FACES[keyed[index - 1][1] if index or loop else name]
        now, way = FACES[name], smooth_step(0, ease, t - start)
        values = np.array(before[:6]) * (1 - way) + np.array(now[:6]) * way
        for blink in blinks:
            values[:2] = np.maximum(
                values[:2], smooth_step(0.075, 0.015, blink - t) if t < blink else smooth_step(0.12, 0.02, t - blink)
            )
        mouth = MOUTHS[now[6] if way > 0.4 else before[6]]
        left, right, up_left, up_right, worry_left, worry_right = values
        return {
            ' L Lid': turn((1, 0, 0), SHUT * left),
            ' R Lid': turn((1, 0, 0), SHUT * right),
            ' L Brow': turn((0.2, 0.1, 1), -worry_left) @ turn((1, 0, 0), -up_left),
            ' R Brow': turn((-0.2, 0.1, 1), worry_right) @ turn((1, 0, 0), -up_right),
            'mouth': turn((1, 0, 0), -mouth),
        }

    return at
