"""The dance of the disco party: eight bars at the tempo of its music. Times are in beats."""

import numpy as np
from character.motion import STAND, acting, add, keys, pose
from studio.patterns import smooth_step

BEAT = 60 / 124
BEATS = 32
RISE = 0.145
"""The disco puts the standing figure this far below its floor."""

GROOVE = pose(
    STAND,
    move=(0, -0.060, 0),
    LR=dict(
        foot=(0.095, 0, 0),
        step=(0, 18),
        knee=(0.35, 0, 1),
        hand=(0.330, 0.850, 0.200),
        elbow=(1, -0.2, -0.8),
        fingers=(-0.35, 0.25, 1),
        back=(1, 0.4, 0),
        curl=55,
        lift=4,
    ),
)


def mirrored(p):
    other = {key: np.array(p[key]) * ((-1, 1, 1) if key == 'move' else (1, -1, -1)) for key in p if key not in 'LR'}
    return other | dict(L=p['R'], R=p['L'])


def swung(moment, *moves):
    """The moves, each half a beat after the other, then the same to the other side."""
    both = [*moves, *(mirrored(move) for move in moves)]
    return [(moment + i / 2, move) for i, move in enumerate(both)]


def weight(side, base=GROOVE, **more):
    """Weight on one leg, 1 = left: the hip goes out and the shoulders stay above it."""
    p = add(base, move=(0.095 * side, 0, 0), pelvis=(0, -12 * side, -8 * side), spine=(0, 6 * side, 9 * side))
    return add(add(p, chest=(0, 10 * side, 7 * side), head=(0, -5 * side, -9 * side)), **more)


# --- first two bars: a foot taps beside the other one, both arms swing along
_low = dict(hand=(0.420, 0.800, 0.120), elbow=(0.7, 0, -1), fingers=(0.5, -0.3, 1), back=(0.5, 1, -0.2), curl=35)
_across = dict(hand=(0.060, 0.930, 0.290), elbow=(1, -0.3, 0.1), fingers=(-1, 0.2, 0.4), back=(0.3, 0.3, 1), curl=45)
_tap = dict(foot=(-0.060, 0, 0.060), step=(32, 4))
_lifted = dict(foot=(0.010, 0.070, 0.045), step=(24, 8))
step = (
    weight(0.55, pose(GROOVE, L=_low, R=_across)),
    pose(weight(0.9, pose(GROOVE, L=_low, R=_across)), R=_lifted),
    pose(weight(1.1, pose(GROOVE, L=_across, R=_low), head=(0, 10, 4)), R=_tap),
    pose(weight(0.6, pose(GROOVE, L=_across, R=_low)), R=_lifted),
)

# --- third bar: arms up, the hands push the roof; fourth: running on the spot
_up = dict(
    hand=(0.400, 1.420, 0.080), elbow=(1, -0.3, -0.2), fingers=(0.3, 0.25, -1), back=(0, -1, -0.2), curl=0, lift=22
)
_under = dict(_up, hand=(0.400, 1.250, 0.110), lift=12)
roof = (
    weight(1.0, pose(GROOVE, LR=_up), head=(-8, 0, 0)),
    weight(0.3, pose(GROOVE, LR=_under), head=(-2, 0, 0)),
)
_front = dict(hand=(0.235, 1.060, 0.270), elbow=(1, -0.6, -0.4), fingers=(-0.2, 1, 0.3), back=(0.5, 0, 1), curl=72)
_rear = dict(hand=(0.330, 0.850, -0.060), elbow=(0.4, 0.2, -1), fingers=(-0.1, 0.1, 1), back=(1, 0, 0), curl=72)
_high = dict(foot=(0.010, 0.330, 0.170), step=(18, 10), knee=(0.2, 0.2, 1))
run = (
    add(pose(GROOVE, L=_front | dict(foot=(0.020, 0, -0.030)), R=_rear | _high), move=(0.050, 0.030, 0), chest=(6, 12, 0)),
    add(pose(GROOVE, L=dict(foot=(0.030, 0, -0.020)), R=dict(foot=(0.040, 0.060, 0.060))), chest=(4, 0, 0)),
)


# --- fifth bar: the fists stir a big pot, the hips go round with them; sixth: pointing to the sky
def _stir(angle):
    x, z = np.sin(angle), np.cos(angle)
    fist = dict(elbow=(1, -0.1, -0.1), fingers=(-0.8, 0.1, 0.8), back=(0.5, 0.5, 0.6), curl=72, lift=8)
    p = pose(
        GROOVE,
        L=fist | dict(hand=(0.075 + 0.130 * x, 0.985, 0.275 + 0.060 * z)),
        R=fist | dict(hand=(0.075 - 0.130 * x, 0.985, 0.275 + 0.060 * z)),
    )
    return add(
        p, move=(-0.070 * x, -0.020, -0.045 * z), pelvis=(-6 * z, 0, 4 * x), chest=(7 * z, 12 * x, -3 * x), head=(0, 5 * x, 4 * x)
    )


_sky = dict(
    hand=(0.470, 1.395, 0.100), elbow=(0.4, -1, -0.4), fingers=(0.6, 1, 0.1), back=(-0.4, 0.4, -1), curl=0, lift=24
)
_hip = dict(hand=(0.310, 0.780, 0.060), elbow=(1, 0, -0.5), fingers=(-0.6, -0.5, 0.8), back=(0.7, 0.5, 0.6), curl=20)
_opposite = dict(
    hand=(-0.130, 0.790, 0.250), elbow=(0.9, -0.2, 0.3), fingers=(-0.8, -0.8, 0.4), back=(0.2, 0.2, 1), curl=0, lift=2
)
sky = (
    weight(-1.1, pose(GROOVE, L=_sky, R=_hip | dict(foot=(0.090, 0, 0))), head=(-9, 26, 6)),
    weight(-0.7, pose(GROOVE, L=_sky | dict(hand=(0.400, 1.300, 0.200)), R=_hip)),
    weight(0.9, pose(GROOVE, L=_opposite, R=_hip), move=(0, -0.035, 0), chest=(8, -12, 0), head=(8, -10, 0)),
    weight(0.2, pose(GROOVE, L=_across, R=_hip)),
)

# --- seventh bar: arms crossed and thrown open
_crossed = dict(
    hand=(-0.040, 1.010, 0.275), elbow=(1, -0.5, 0.2), fingers=(-1, 0.5, 0.2), back=(0.1, 0.2, 1), curl=50, lift=6
)
_open = dict(hand=(0.520, 0.930, 0.110), elbow=(0.2, -0.6, -1), fingers=(1, 0.2, 0.4), back=(-0.2, 1, 0.1), curl=0)
cross = (
    weight(0.8, pose(GROOVE, L=_crossed, R=_crossed | dict(hand=(-0.040, 0.950, 0.310))), chest=(12, 0, 0)),
    weight(0.5, pose(GROOVE, LR=_crossed | dict(hand=(0.060, 0.990, 0.300))), chest=(8, 0, 0)),
    weight(-0.7, pose(GROOVE, LR=_open), move=(0, 0.025, 0), chest=(-13, 0, 0), head=(-6, 0, 0)),
    weight(-0.4, pose(GROOVE, LR=_open | dict(hand=(0.480, 0.900, 0.150))), chest=(-5, 0, 0)),
)

# --- last bar: a jump with a full turn, and the final pose
_tight = dict(hand=(0.090, 1.000, 0.270), elbow=(1, -0.5, -0.2), fingers=(-0.9, 0.5, 0.3), back=(0.2, 0.2, 1), curl=72)
crouch = pose(GROOVE, move=(0, -0.130, -0.020), chest=(16, -26, 0), spine=(8, -10, 0), head=(-12, 22, 0), L=_open, R=_across)
flight = pose(
    GROOVE,
    move=(0, 0.185, 0),
    chest=(-4, 10, 0),
    L=_tight | dict(foot=(0.000, 0.235, -0.060), step=(36, 6)),
    R=_tight | dict(foot=(0.000, 0.260, 0.000), step=(30, 6)),
)
take_off = pose(GROOVE, move=(0, 0.020, 0), chest=(0, -4, 0), LR=_tight | dict(foot=(0.050, 0.015, 0), step=(34, 10)))
landing = pose(GROOVE, move=(0, -0.135, -0.020), chest=(12, 0, 0), head=(-8, 0, 0), LR=_open)
finale = weight(-1.2, pose(GROOVE, L=_sky, R=_hip), chest=(-6, 0, 0), head=(-8, 20, 8))

_moves = keys(
    *swung(0, *step),
    *swung(4, *step),
    *swung(8, *roof),
    *swung(10, *roof),
    *swung(12, *run),
    *swung(14, *run),
    *((16 + i / 2, _stir(i * np.pi / 2)) for i in range(8)),
    *swung(20, *sky),
    *swung(24, *cross),
    (28.0, crouch),
    (28.45, take_off),
    (28.95, flight),
    (29.45, take_off),
    (29.75, landing),
    (30.25, finale),
    (31.0, add(finale, head=(0, -8, -4))),
    (31.5, weight(-0.3)),
    loop=BEATS,
)


def dance(seconds):
    """The knees give way on every beat, and the head nods."""
    beat = seconds / BEAT % BEATS
    p = _moves(beat)
    bounce = np.cos(2 * np.pi * beat) * (1 - smooth_step(27.8, 28.2, beat) * smooth_step(30.5, 30.0, beat))
    p = add(p, move=(0, -0.036 * bounce, 0), chest=(4 * bounce, 0, 0), head=(6 * bounce, 0, 0))
    for side in 'LR':  # a curve between two keys may dip below the floor
        p[side]['foot'][1] = max(p[side]['foot'][1], 0)
    return p | {'whirl': 360 * smooth_step(28.35, 29.55, beat), 'rise': RISE}


CLIPS = {
    'HipHopDance': (
        BEATS * BEAT,
        dance,
        acting(
            'happy',
            *((beat * BEAT, face) for beat, face in ((7.5, 'proud'), (12, 'happy'), (20, 'wink'), (22, 'happy'))),
            *((beat * BEAT, face) for beat, face in ((24, 'proud'), (28, 'happy'), (30, 'wink'), (31.5, 'happy'))),
            blinks=[beat * BEAT for beat in (3, 10, 15, 18.5, 26.5)],
            loop=BEATS * BEAT,
        ),
    )
}
