"""Clips of standing people, for the arena games, the shop and the artists' tools."""

import numpy as np
from character.motion import STAND, acting, add, curve, keys, pose, wave
from studio.patterns import smooth_step

REST = pose(STAND, move=(0, -0.014, 0))


def leaning(side, **more):
    """Weight on one leg: 1 = left. The other hip and shoulder drop, the head stays level."""
    p = pose(
        REST,
        move=(0.046 * side, -0.034, 0),
        pelvis=(0, -7 * side, -5 * side),
        spine=(0, 2 * side, 3.5 * side),
        chest=(-2, 4 * side, 5 * side),
        neck=(2, 0, -1.5 * side),
    )
    return add(p, **more)


_fists = dict(
    hand=(0.260, 0.900, 0.200), elbow=(0.8, -0.3, -1), fingers=(-0.2, 0.35, 1), back=(1, 0.1, 0), curl=72, lift=7
)


def _eager(height, punch):
    """Bouncing on the knees, ready to run."""
    p = pose(REST, move=(0, height, 0), spine=(5, 0, 0), chest=(3, 10 * punch, 0), head=(-7, -8 * punch, 0), LR=_fists)
    return add(p, L=dict(hand=(0, 0.03 * punch, -0.05 * punch)), R=dict(hand=(0, -0.03 * punch, 0.05 * punch)))


_stand = keys(
    (0.00, leaning(1, head=(0, 4, 0))),
    (0.40, leaning(1, head=(2, 22, 3), chest=(1, 4, 0))),
    (0.80, leaning(1, head=(1, 20, 2), chest=(1, 3, 0))),
    (1.25, leaning(-1, head=(-2, -18, -3), chest=(-2, -4, 0))),
    (1.55, leaning(-1, head=(-2, -16, -3), chest=(-2, -3, 0))),
    (1.88, _eager(-0.055, 1)),
    (2.08, _eager(-0.012, 0.2)),
    (2.28, _eager(-0.055, -1)),
    (2.60, add(leaning(0.5), LR=dict(lift=5))),
    loop=3.0,
)


def arena_stand(t):
    breath = wave(t, 1.5)
    return add(
        _stand(t), chest=(-1.5 * breath, 0, 0), LR=dict(hand=(0.006 * breath, 0.008 * breath, 0), lift=1.5 * breath)
    )


_hip = dict(
    hand=(0.290, 0.765, 0.050), elbow=(1, 0, -0.45), fingers=(-0.62, -0.45, 0.85), back=(0.7, 0.5, 0.6), curl=20, lift=4
)
_wave = dict(
    hand=(0.470, 1.110, 0.150), elbow=(0.7, -1, -0.2), fingers=(0.20, 1, 0.25), back=(-0.1, 0.3, -1), curl=-4, lift=8
)


def _greeting(tilt, **more):
    hand = dict(_wave, fingers=(0.20 + tilt, 1, 0.25), hand=(0.470 + 0.05 * tilt, 1.110, 0.150))
    return add(add(pose(leaning(1), L=_hip, R=hand), head=(-2, -6, -7)), **more)


_show = keys(
    (0.00, add(pose(leaning(0.4), LR=_hip), chest=(-4, 0, 0), head=(1, 2, 2))),
    (0.50, add(pose(leaning(1), LR=_hip), chest=(-5, 8, 0), head=(0, 14, 4))),
    (1.00, add(pose(leaning(-1), LR=_hip), chest=(-5, -10, 0), head=(0, -10, -5))),
    (1.45, _greeting(0.0, chest=(-3, 0, 0))),
    (1.70, _greeting(0.55)),
    (1.95, _greeting(-0.35)),
    (2.20, _greeting(0.55)),
    (2.45, _greeting(-0.25, head=(0, 6, -3))),
    (2.95, add(pose(leaning(-0.6), LR=_hip), move=(0, -0.035, 0), chest=(4, 0, 0), head=(2, 6, 0))),
    (3.35, add(pose(leaning(0.2), LR=_hip), move=(0, 0.020, 0), chest=(-9, 0, 0), head=(-5, 0, 0))),
    loop=4.0,
)

RUN = 2 / 3
SPEED = 2.68  # seconds per cycle; ground speed in model units


def _foot():
    land, off, reach = 1 / 32, 1 / 32 + 0.28, 0.28 * RUN * SPEED / 2
    k = []
    for i in range(6):
        u = i / 5
        k.append((land + (off - land) * u, (0, 0, reach * (1 - 2 * u), 34 * smooth_step(0.55, 1, u))))
    k += [
        (0.41, (0, 0.150, -0.350, 66)),
        (0.56, (0, 0.235, -0.190, 62)),
        (0.72, (0, 0.190, 0.100, 28)),
        (0.87, (0, 0.085, 0.300, 0)),
        (0.96, (0, 0.022, 0.292, -4)),
    ]
    return curve([a for a, _ in k], [b for _, b in k], 1.0)


FOOT = _foot()


def arena_walk(t):
    f = t / RUN
    c = np.cos(2 * np.pi * (f - 1 / 32))
    hop = np.cos(4 * np.pi * (f - 0.17))
    p = pose(
        STAND,
        move=(0, -0.030 - 0.030 * hop, 0),
        pelvis=(7, -9 * c, 2.5 * np.sin(2 * np.pi * (f - 1 / 32))),
        spine=(5, 7 * c, 0),
        chest=(3, 11 * c, 0),
        neck=(-4, -4 * c, 0),
        head=(-7 - 2 * hop, -5 * c, 0),
    )
    for s, g in (('L', -c), ('R', c)):
        x = FOOT((f if s == 'L' else f + 0.5) % 1.0)
        up = max(g, 0)
        p[s].update(
            foot=(-0.030, max(x[1], 0), x[2]),
            step=(x[3], 3),
            hand=(0.290 - 0.075 * up, 0.850 + 0.085 * g + 0.03 * up, 0.085 + 0.195 * g),
            elbow=(0.55, -0.2, -1),
            fingers=(-0.15 - 0.1 * up, 0.10 + 0.55 * g, 1),
            back=(1, 0, 0.1),
            curl=72,
            lift=4,
        )
    return p


def _flap(height, forward):
    """Arms out like wings, hands beating: low enough for the widest hat."""
    up = height - 1.1
    return dict(
        hand=(0.535, height, forward),
        elbow=(0.3, -1, -0.5),
        fingers=(1, 8 * up, 0.2),
        back=(-4 * up, 1, -2 * max(up, 0)),
        curl=-8,
        lift=12,
    )


def _falling(**changes):
    return pose(
        STAND, move=(0, 0.02, 0), pelvis=(-4, 0, 0), chest=(-8, 0, 0), neck=(4, 0, 0), head=(12, 0, 0), **changes
    )


def _kick(front, back):
    return {
        front: dict(foot=(0.07, 0.26, 0.17), step=(14, 10), knee=(0.3, 0.1, 1)),
        back: dict(foot=(0.07, 0.10, -0.30), step=(62, 10)),
    }


def _fall(spin, left, right, front, back):
    p = _falling(**_kick(front, back))
    return add(pose(p, L=left, R=right), pelvis=(0, 0, spin), spine=(0, spin, 0), head=(4, 0, spin * 1.2))


arena_fall = keys(
    (
        0.00,
        pose(
            STAND, chest=(4, 0, 0), LR=dict(hand=(0.40, 0.86, 0.10), elbow=(0.8, 0, -1), fingers=(1, -0.4, 0.3), curl=0)
        ),
    ),
    (0.14, _fall(8, _flap(1.25, 0.10), _flap(0.96, 0.00), 'L', 'R')),
    (0.32, _fall(-8, _flap(0.96, -0.03), _flap(1.25, 0.10), 'R', 'L')),
    (0.50, _fall(8, _flap(1.25, 0.10), _flap(0.96, -0.03), 'L', 'R')),
    (0.70, _fall(-8, _flap(0.96, -0.02), _flap(1.25, 0.08), 'R', 'L')),
    (
        1.00,
        pose(
            _falling(LR=_flap(1.22, 0.04)),
            L=dict(foot=(0.09, 0.20, -0.10), step=(44, 10)),
            R=dict(foot=(0.09, 0.24, 0.08), step=(20, 10)),
        ),
    ),
)

CLIPS = {
    'ShopPreview': (
        4.0,
        _show,
        acting('happy', (0.45, 'proud'), (1.40, 'happy'), (1.85, 'wink'), (2.45, 'happy'), blinks=(0.9, 3.1), loop=4.0),
    ),
    'reset': (1.0, lambda t: STAND, acting('calm')),
    'ArenaStand': (
        3.0,
        arena_stand,
        acting(
            'calm',
            (0.35, 'proud'),
            (1.10, 'calm'),
            (1.75, 'happy'),
            (2.55, 'calm'),
            blinks=(0.30, 1.10, 2.50),
            loop=3.0,
        ),
    ),
    'ArenaWalk': (RUN, arena_walk, acting('happy')),
    'ArenaFall': (1.0, arena_fall, acting('afraid', (0.35, 'hurt'))),
}
