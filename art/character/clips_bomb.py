"""Clips of people with a bomb, and of those who wait for it."""

from character.motion import STAND, acting, add, keys, pose, wave

_ready = dict(
    hand=(0.300, 0.880, 0.190), elbow=(1, -0.4, -0.8), fingers=(-0.3, 0.5, 1), back=(1, 0.2, 0), curl=10, lift=5
)
CROUCH = pose(
    STAND, move=(0, -0.050, 0), spine=(4, 0, 0), chest=(2, 0, 0), head=(-3, 0, 0), LR={**_ready, 'foot': (0.035, 0, 0)}
)


def _wait(side, look, tilt=0, **more):
    """Weight on one foot, head turned independently."""
    p = add(
        CROUCH,
        move=(0.050 * side, 0, 0),
        pelvis=(0, -4 * side, -3 * side),
        spine=(0, 2 * side, 4 * side),
        chest=(0, 5 * side, 3 * side),
        neck=(0, look * 0.3, 0),
        head=(0, look * 0.7, tilt),
    )
    return add(p, **more)


_bite = dict(hand=(-0.150, 0.170, 0.040), fingers=(-0.5, 0.6, -0.5))
_waiting = keys(
    (0.00, _wait(0.6, 10)),
    (0.30, _wait(1, 34, 4, LR=dict(lift=5))),
    (0.70, _wait(0.8, 30, 3)),
    (0.95, _wait(-0.6, -24, -4, LR=dict(lift=5))),
    (1.30, _wait(-1, -34, -4)),
    (1.65, _wait(-0.2, 6, 0, LR=_bite, chest=(6, 0, 0), head=(8, 0, 0))),
    (2.05, _wait(0.2, 2, 0, LR=_bite, chest=(7, 0, 0), head=(8, 0, 0))),
    loop=2.4,
)


def idle_bomb(t):
    """Bobs on the knees and trembles."""
    bob, shake = wave(t, 0.4), wave(t, 0.16)
    return add(
        _waiting(t),
        move=(0, -0.010 * bob, 0),
        L=dict(hand=(0, 0.010 * bob, 0.004 * shake)),
        R=dict(hand=(0, 0.010 * bob, -0.004 * shake)),
    )


HOLD = dict(
    hand=(0.215, 0.965, 0.300), elbow=(1, -0.9, -0.5), fingers=(-0.25, 0.10, 1), back=(-0.05, -1, 0.1), curl=14, lift=4
)
_shield = dict(
    hand=(0.250, 1.010, 0.230), elbow=(1, -0.5, -0.4), fingers=(-0.5, 1, 0.35), back=(-0.2, 0.35, -1), curl=-2, lift=12
)
HOLDING = pose(
    STAND,
    move=(0, -0.040, -0.030),
    pelvis=(-3, 8, 0),
    spine=(-3, 4, 2),
    chest=(-5, 4, 4),
    neck=(0, 0, 3),
    head=(6, -16, 6),
    R={**HOLD, 'foot': (0.04, 0, 0.03)},
    L={**_shield, 'foot': (0.04, 0, -0.02)},
)
_caught = add(HOLDING, move=(0, -0.050, -0.010), chest=(4, 0, 0), head=(5, 0, 0), R=dict(hand=(0, -0.060, -0.040)))
_away = dict(chest=(-4, 6, 3), neck=(0, 12, 4), head=(-6, 22, 6), R=dict(hand=(0.02, 0.02, 0.05)))
_holding = keys(
    (0.00, HOLDING),
    (0.14, _caught),
    (0.42, add(HOLDING, move=(0, 0.012, 0), R=dict(hand=(0, 0.020, 0.020)))),
    (0.75, add(HOLDING, **_away)),
    (1.20, add(HOLDING, **_away, move=(0.015, -0.010, -0.02))),
    (1.60, add(HOLDING, head=(2, -2, 0))),
    loop=1.8,
)


def hold_bomb(t):
    """Bends under the weight of the catch, then turns the face away; the hand keeps trembling."""
    shake = wave(t, 0.12)
    return add(
        _holding(t),
        chest=(0, 0.6 * shake, 0),
        R=dict(hand=(0.005 * shake, 0.004 * wave(t, 0.15), 0)),
        L=dict(hand=(0.003 * shake, 0, 0)),
    )


_push = dict(
    hand=(0.100, 1.180, 0.440), elbow=(1, -0.3, 0), fingers=(-0.1, 0.75, 1), back=(0, -1, 0.6), curl=-8, lift=16
)
_stride = dict(L=dict(foot=(0.01, 0, 0.10)), R=dict(foot=(0.01, 0, -0.10), step=(34, 12)))
throw_bomb = keys(
    (0.00, HOLDING),
    (
        0.09,
        pose(
            STAND,
            move=(0, -0.040, 0.070),
            pelvis=(8, 10, 0),
            spine=(8, 8, 0),
            chest=(6, 14, 0),
            head=(-12, -22, 0),
            R={**_push, **_stride['R']},
            L=dict(hand=(0.33, 0.86, -0.04), elbow=(1, 0, -1), fingers=(0.3, -0.5, 1), **_stride['L']),
        ),
    ),
    (
        0.20,
        pose(
            STAND,
            move=(0, -0.020, 0.075),
            pelvis=(8, 14, 0),
            spine=(6, 10, 0),
            chest=(2, 16, 0),
            head=(-12, -26, 0),
            R={**_push, 'hand': (0.060, 1.300, 0.400), 'fingers': (-0.2, 1, 0.6), **_stride['R']},
            L=dict(hand=(0.35, 0.84, -0.10), elbow=(1, 0, -1), fingers=(0.3, -0.6, 0.8), **_stride['L']),
        ),
    ),
    (0.38, add(CROUCH, move=(0, 0.010, 0.02), chest=(-4, 4, 0), LR=dict(lift=6, hand=(0.02, 0.06, 0.04)))),
    (0.55, _wait(0.4, 6)),
)

_open = dict(
    hand=(0.170, 1.080, 0.370),
    elbow=(1, -0.8, -0.2),
    fingers=(-0.10, 0.45, 1),
    back=(0.25, -0.85, 0.4),
    curl=-6,
    lift=10,
)
_catching = pose(CROUCH, move=(0, -0.060, 0.030), spine=(6, 0, 0), chest=(4, 0, 0), head=(-12, -2, 0), LR=_open)
receive_bomb = keys(
    (0.00, CROUCH),
    (0.20, _catching),
    (
        0.34,
        add(_catching, move=(0.012, 0.010, -0.02), chest=(-3, 0, 0), head=(-3, 0, 3), LR=dict(hand=(0.01, 0.02, 0.01))),
    ),
    (0.45, pose(_catching, chest=(2, 4, 0), head=(-6, -6, 0), R=dict(hand=(0.195, 1.030, 0.350), back=(0, -1, 0.2)))),
    (0.50, add(HOLDING, R=dict(hand=(0, 0.030, 0.030)), L=dict(hand=(0, 0.02, 0.05)))),
    (0.55, HOLDING),
)

_flung = dict(
    hand=(0.520, 1.120, 0.160), elbow=(0.3, -1, -0.3), fingers=(1, 0.5, 0.5), back=(0, 1, -0.3), curl=-8, lift=12
)
_spread = dict(
    hand=(0.520, 0.960, -0.050), elbow=(0.5, 0, -1), fingers=(1, -0.2, 0.1), back=(0, 0.2, 1), curl=14, lift=0
)
_lying = pose(
    STAND,
    move=(0, -0.455, -0.52),
    pelvis=(-80, 0, 0),
    spine=(8, 0, 0),
    chest=(10, 0, 2),
    neck=(14, 0, 4),
    head=(20, 6, 8),
    LR=dict(**_spread, foot=(0.08, 0.250, -0.08), step=(-78, 22), knee=(0.3, 1, 0.2)),
)
die_bomb = keys(
    (0.00, HOLDING),
    (
        0.10,
        pose(
            STAND,
            move=(0, 0.08, -0.10),
            pelvis=(-18, 0, 0),
            chest=(-6, 0, 0),
            head=(-4, 0, 0),
            LR=dict(**_flung, foot=(0.03, 0.12, 0.10), step=(-14, 10)),
        ),
    ),
    (
        0.38,
        pose(
            STAND,
            move=(0, 0.04, -0.36),
            pelvis=(-56, 0, 0),
            spine=(10, 0, 0),
            chest=(10, 0, 0),
            neck=(12, 0, 0),
            head=(16, 0, 0),
            LR=dict(**_flung, foot=(0.05, 0.48, 0.02), step=(-48, 12), knee=(0.2, 1, 0.6)),
        ),
    ),
    (0.62, add(_lying, neck=(-2, 0, 0), head=(-2, 0, 0), LR=dict(foot=(0, 0.08, -0.02), step=(8, -4)))),
    (0.80, add(_lying, move=(0, 0.025, 0), chest=(3, 0, 0), head=(4, 0, 0), LR=dict(foot=(0, 0.012, -0.01)))),
    (1.20, _lying),
)

CLIPS = {
    'IdleBomb': (
        2.4,
        idle_bomb,
        acting(
            'worried',
            (0.25, 'wary'),
            (0.90, 'afraid'),
            (1.55, 'flinch'),
            (1.95, 'worried'),
            blinks=(0.7, 1.25),
            loop=2.4,
        ),
    ),
    'HoldBomb': (1.8, hold_bomb, acting('afraid', (0.60, 'flinch'), (1.35, 'worried'), loop=1.8)),
    'ReceiveBomb': (0.55, receive_bomb, acting('worried', (0.08, 'afraid'))),
    'ThrowBomb': (0.55, throw_bomb, acting('grim', (0.25, 'happy'))),
    'DieBomb': (1.2, die_bomb, acting('hurt', (0.50, 'out'), (0.85, 'gone'))),
}
