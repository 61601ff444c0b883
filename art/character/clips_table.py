"""Clips of people at the table: the pelvis is behind the origin, the feet are on the footrest of a high chair."""

from character.motion import STAND, acting, add, keys, pose, wave

TOP = 0.827
"""Height of the table, in model units."""
ON_TABLE = dict(
    hand=(0.240, TOP + 0.062, -0.290),
    elbow=(1, -0.45, -1),
    fingers=(-0.12, -0.04, 1),
    back=(0.10, 1, 0),
    curl=8,
    lift=2,
    plant=1,
)
SEAT = pose(
    STAND,
    move=(0, 0.048, -0.465),
    pelvis=(-3, 0, 0),
    spine=(4, 0, 0),
    chest=(3, 0, 0),
    neck=(0, 0, 0),
    head=(-2, 0, 0),
    LR=dict(**ON_TABLE, foot=(0.012, 0.275, -0.100), step=(0, 8), knee=(0.15, 1, 0.4)),
)


def sway(base, side, forward=0, look=0, nod=0, tilt=0):
    """Weight on one buttock (1 = left), leaning over the table; the head turns independently."""
    return add(
        base,
        move=(0.030 * side, 0, 0),
        pelvis=(0, 0, -3 * side),
        spine=(forward * 0.6, 4 * side, 7 * side),
        chest=(forward * 0.6, 6 * side, 6 * side),
        neck=(0, look * 0.3, tilt * 0.4),
        head=(nod - forward * 0.6, look * 0.7, tilt * 0.6),
        LR=dict(lift=forward * 0.15),
    )


def _breathing(motion, length, taps=None):
    def at(t):
        b = wave(t, length / 2)
        p = add(motion(t), chest=(-1.5 * b, 0, 0), head=(1.0 * b, 0, 0), LR=dict(lift=1.5 * b))
        if taps and taps[0] < t < taps[1]:  # drumming fingers
            p['R']['curl'] += 16 * max(0, wave(t - taps[0], 0.2))
        return p

    return at


idle = _breathing(
    keys(
        (0.00, sway(SEAT, 0, 0, 0)),
        (0.45, sway(SEAT, 1, 3, 26, 3, 5)),
        (0.95, sway(SEAT, 1, 4, 24, 2, 4)),
        (1.45, sway(SEAT, -0.6, -6, -14, -3, -3)),
        (1.90, sway(SEAT, -1, 5, -26, 4, -6)),
        (2.45, sway(SEAT, 0.2, 9, 0, 8, 0)),
        loop=3.0,
    ),
    3.0,
    (2.1, 2.9),
)

# Far forward: the game lifts the gun from here by 0.13 and draws it 0.07 back to look at it, just before the face.
GUNREST = dict(
    hand=(0.125, 0.945, 0.350),
    elbow=(1, -0.8, -0.3),
    fingers=(-0.05, 0.42, 1),
    back=(1, 0, 0.05),
    curl=62,
    lift=3,
    plant=0,
)
GUNSEAT = pose(SEAT, R=GUNREST)
_weighing = dict(R=dict(hand=(0.02, 0.055, 0.02), fingers=(0, 0.40, 0)))
# The gun is raised late in the loop: during the first two seconds the game may show the character inspecting it.
idle_gun = _breathing(
    keys(
        (0.00, sway(GUNSEAT, 0)),
        (0.45, sway(GUNSEAT, 0.7, 4, 24, 2, 3)),
        (0.95, sway(GUNSEAT, 0.5, 5, 20, 2, 3)),
        (1.45, sway(GUNSEAT, -0.5, 5, -22, 0, -3)),
        (1.80, sway(GUNSEAT, -0.5, 4, -18, 0, -3)),
        (2.25, add(sway(GUNSEAT, -0.3, -4, -10, 9, -4), **_weighing)),
        (2.60, add(sway(GUNSEAT, -0.2, -3, -10, 11, -6), **_weighing)),
        loop=3.0,
    ),
    3.0,
)

AIM = dict(
    hand=(0.075, 1.110, 0.425), elbow=(0.7, -1, 0), fingers=(0, 0.02, 1), back=(1, 0, 0), curl=62, lift=7, plant=0
)


def shot(turn=0.0):
    """Aims on the first frame, recoils at once, lowers the gun at the end. turn = degrees to his left."""
    twist = dict(spine=(4, turn * 0.35, 0), chest=(2, turn * 0.65 - 6, 0))
    a = pose(SEAT, **twist, head=(4, 6, 5), R=AIM)
    up = dict(hand=(0.105, 1.230, 0.320), fingers=(0, 1.3, 1), lift=8)
    settle = dict(hand=(0.100, 1.200, 0.345), fingers=(0, 0.55, 1), lift=11)
    return keys(
        (0.00, a),
        (0.07, add(pose(a, R=up), pelvis=(-3, 0, 0), spine=(-3, 0, 0), chest=(-7, -9, 0), head=(-6, 6, -4))),
        (0.22, add(pose(a, R=settle), pelvis=(-2, 0, 0), spine=(-3, 0, 0), chest=(-5, -5, 0), head=(-2, 3, -2))),
        (0.45, a),
        (0.85, add(a, head=(-4, 0, -3), R=dict(hand=(0, -0.02, -0.01)))),
        (1.12, pose(a, spine=(4, turn * 0.2, 0), chest=(2, turn * 0.3, 0), R=dict(hand=(0.080, 1.130, 0.380)))),
        (1.40, GUNSEAT),
    )


# The muzzle is below the temple; the shot sounds at 1.6 s. Hit or not, he stays unconscious until the clip ends.
_temple = pose(
    GUNSEAT,
    spine=(2, 0, 3),
    chest=(-2, 0, 4),
    neck=(0, 0, 7),
    head=(3, -6, 9),
    R=dict(
        hand=(0.520, 1.060, 0.170), elbow=(1, -0.6, -0.5), fingers=(-0.62, 0.80, -0.18), back=(0.75, 0.62, 0.2), lift=8
    ),
)
_dropped = dict(
    hand=(0.330, 0.740, 0.030), elbow=(0.7, 0, -1), fingers=(0.10, -1, 0.15), back=(1, 0, 0), curl=40, lift=-10, plant=0
)
_out = pose(
    SEAT,
    move=(0.02, 0.040, -0.450),
    pelvis=(-6, 0, 2),
    spine=(2, 0, 10),
    chest=(6, 6, 12),
    neck=(8, 4, 12),
    head=(12, 6, 18),
    R=_dropped,
    L=dict(hand=(0.300, TOP + 0.062, -0.270), curl=20),
)
shoot_self = keys(
    (0.00, GUNSEAT),
    (0.22, add(GUNSEAT, chest=(5, 0, 0), head=(10, 0, 0), R=dict(hand=(0, -0.03, 0)))),
    (0.62, _temple),
    (0.95, add(_temple, head=(4, 3, 3), chest=(3, 0, 0), LR=dict(lift=6))),
    (1.30, add(_temple, head=(6, 4, 4), chest=(4, 0, 1), LR=dict(lift=9))),
    (1.60, add(_temple, head=(5, 4, 4), chest=(4, 0, 1), LR=dict(lift=9))),
    (
        1.68,
        pose(
            _out,
            chest=(-8, 4, 14),
            neck=(0, 0, 14),
            head=(-10, 0, 26),
            R=dict(hand=(0.560, 1.000, 0.130), fingers=(0.2, 1, 0.4), curl=20, lift=10),
        ),
    ),
    (1.90, add(_out, chest=(3, 0, 2), head=(6, 0, 4))),
    (2.05, add(_out, chest=(-1.5, 0, 0), head=(-3, 0, -2))),
    (2.20, _out),
)

_limp = dict(
    hand=(0.310, 0.690, -0.020),
    elbow=(0.6, 0, -1),
    fingers=(0.10, -1, 0.05),
    back=(1, 0, 0),
    curl=26,
    lift=-10,
    plant=0,
)
_gone = pose(
    SEAT,
    move=(0.015, 0.020, -0.420),
    pelvis=(-20, 0, 2),
    spine=(2, 0, 7),
    chest=(4, 4, 10),
    neck=(-2, 4, 10),
    head=(-6, 8, 22),
    LR=_limp,
)
_struck = dict(hand=(0.400, 1.030, 0.200), fingers=(0.6, 0.7, 1), curl=-8, lift=12, plant=0)
die = keys(
    (0.00, add(SEAT, spine=(-4, 0, 0), chest=(-6, 0, 0), head=(-6, 0, 0))),
    (
        0.10,
        pose(
            SEAT,
            pelvis=(-12, 0, 0),
            spine=(-6, 0, 0),
            chest=(-10, 8, 0),
            neck=(-8, 0, 0),
            head=(-16, 0, 4),
            LR={**_struck, 'foot': (0.03, 0.35, 0.02), 'step': (-22, 10)},
        ),
    ),
    (
        0.34,
        add(
            pose(_gone, LR=dict(hand=(0.345, 0.860, 0.080), fingers=(0.3, -0.4, 0.8), curl=10, lift=0)),
            chest=(8, 0, -8),
            head=(18, 0, -14),
        ),
    ),
    (
        0.62,
        add(_gone, move=(0, -0.008, 0), chest=(3, 0, 4), neck=(0, 0, 2), head=(-4, 0, 4), LR=dict(hand=(0, 0, 0.04))),
    ),
    (0.84, add(_gone, chest=(-1, 0, -1.5), head=(2, 0, -3), LR=dict(hand=(0, 0, -0.03)))),
    (1.20, _gone),
)

# --- for the artists' rig tool, which shows the revolver at the hand all the time
_over = dict(
    hand=(0.020, TOP + 0.075, 0.180),
    elbow=(1, 0.3, -0.2),
    fingers=(-0.3, -0.25, 1),
    back=(0.85, 0.5, 0),
    curl=50,
    lift=12,
    plant=1,
)
_reach = pose(sway(SEAT, -0.3, 46, 0, 4, 0), R=_over)
_close = pose(
    sway(SEAT, 0, -3, 0, 12, -6), R={**GUNREST, 'hand': (0.165, 0.985, 0.345), 'fingers': (-0.55, 0.70, 0.50)}
)
_pick_up = [SEAT, _reach, pose(sway(GUNSEAT, 0, -4, 0, 6, 0), R=dict(hand=(0.125, 1.06, 0.270))), GUNSEAT]
pick_up = keys(*zip((0.0, 0.60, 1.10, 1.50), _pick_up))
put_down = keys(*zip((0.0, 0.80, 1.50), (GUNSEAT, _reach, SEAT)))
peek = keys(
    (0.0, _close),
    (0.6, add(_close, head=(5, -4, -4), R=dict(fingers=(0.15, 0, 0)))),
    (1.2, add(_close, head=(3, 5, 5), R=dict(hand=(0.01, 0.02, 0.00), fingers=(-0.1, 0.15, 0)))),
    loop=2.0,
)

_fired = acting('grim', (0.02, 'flinch'), (0.30, 'grim'), (1.00, 'wary'))
CLIPS = {
    'Idle': (
        3.0,
        idle,
        acting(
            'calm',
            (0.40, 'wary'),
            (1.30, 'happy'),
            (1.85, 'wary'),
            (2.35, 'worried'),
            (2.85, 'calm'),
            blinks=(0.25, 1.25, 2.30),
            loop=3.0,
        ),
    ),
    'IdleGun': (
        3.0,
        idle_gun,
        acting('wary', (0.45, 'proud'), (1.35, 'wary'), (2.10, 'worried'), blinks=(0.95, 1.85), loop=3.0),
    ),
    'Shoot': (1.4, shot(), _fired),
    'ShootLeft': (1.4, shot(45), _fired),
    'ShootRight': (1.4, shot(-45), _fired),
    'ShootSelf': (
        2.2,
        shoot_self,
        acting('worried', (0.50, 'afraid'), (1.20, 'flinch'), (1.60, 'out'), (1.95, 'gone'), blinks=(0.35, 0.85)),
    ),
    'Die': (1.2, die, acting('hurt', (0.24, 'out'), (0.70, 'gone'))),
    'PickUpGun': (1.5, pick_up, acting('calm', (0.30, 'wary'))),
    'PutDownGun': (1.5, put_down, acting('wary', (0.90, 'calm'))),
    'PeekShell': (2.0, peek, acting('wary', (0.60, 'worried'), blinks=(0.5, 1.5), loop=2.0)),
}
