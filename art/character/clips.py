"""Motion: a few key poses per clip, smoothed in time, 30 keys a second.
Arms are given by where the wrist is (chest space, left side; the right side mirrors it), feet by how far the ball of the foot moved."""

import copy
import numpy as np
from studio.distances import vec, step
from character.rig import solve

ARMDOWN = dict(
    hand=(0.305, 0.690, 0.035), elbow=(0.5, 0, -1), fingers=(0.06, -1, 0.12), back=(1, 0.05, 0.10), curl=18, lift=0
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


def pose(base, **c):
    """A changed copy; L, R and LR (both sides) take only what differs."""
    p = copy.deepcopy(base)
    for k, v in c.items():
        if k in ('L', 'R', 'LR'):
            for s in k:
                p[s].update(v)
        else:
            p[k] = v
    return p


def flat(p):
    return np.concatenate(
        [np.ravel(p[k]).astype(float) for k in ('move', 'pelvis', 'spine', 'chest', 'neck', 'head')]
        + [
            np.ravel(p[s][k]).astype(float)
            for s in 'LR'
            for k in ('hand', 'elbow', 'fingers', 'back', 'curl', 'lift', 'foot', 'step', 'knee')
        ]
    )


def full(v):
    i = [0]

    def t(n=3):
        i[0] += n
        return v[i[0] - n : i[0]]

    p = {k: t() for k in ('move', 'pelvis', 'spine', 'chest', 'neck', 'head')}
    for s in 'LR':
        p[s] = dict(
            hand=t(), elbow=t(), fingers=t(), back=t(), curl=t(1)[0], lift=t(1)[0], foot=t(), step=t(2), knee=t()
        )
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
    m[1:-1][(d[:-1] * d[1:]) <= 0] = 0  # turning points stay where they were set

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


# --- standing games -------------------------------------------------------
def arena_stand(t, T=2.4):
    b, w = wave(t, T), wave(t, T, 0.25)
    p = pose(
        STAND,
        move=(0, -0.010 - 0.005 * b, 0),
        chest=(-2 - 1.6 * b, 2 * w, 0),
        spine=(1, 0, 0),
        head=(1 + 1.2 * b, -2 * w, 1.2 * w),
    )
    for s in 'LR':
        p[s].update(hand=(0.310 + 0.006 * b, 0.697 + 0.008 * b, 0.040 + 0.006 * w), lift=2 + 2 * b)
    return p


def shop_preview(t, T=3.0):
    """Hands on the hips; the shop's pictures show the first frame."""
    b, w = wave(t, T), wave(t, T, 0.25)
    p = pose(
        STAND,
        move=(0.004 * w, -0.008 - 0.004 * b, 0),
        chest=(-4 - 1.5 * b, 0, 0),
        head=(2 + b, 4 * w, 3 * b),
        LR=dict(
            hand=(0.262, 0.775, 0.060),
            elbow=(1, 0, -0.45),
            fingers=(-0.75, -0.45, 0.75),
            back=(0.7, 0.5, 0.6),
            curl=20,
            lift=4,
        ),
    )
    return p


RUN = 2 / 3
SPEED = 2.68  # seconds per cycle; ground speed in model units


def _foot():
    land, off, reach = 1 / 32, 1 / 32 + 0.28, 0.28 * RUN * SPEED / 2
    k = []
    for i in range(6):
        u = i / 5
        k.append((land + (off - land) * u, (0, 0, reach * (1 - 2 * u), 34 * step(0.55, 1, u))))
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
            hand=(0.285 - 0.075 * up, 0.865 + 0.085 * g + 0.03 * up, 0.085 + 0.185 * g),
            elbow=(0.55, -0.2, -1),
            fingers=(-0.15 - 0.1 * up, 0.10 + 0.55 * g, 1),
            back=(1, 0, 0.1),
            curl=72,
            lift=4,
        )
    return p


_up = dict(
    hand=(0.395, 1.385, 0.030), elbow=(1, -0.3, -0.2), fingers=(0.25, 1, 0.05), back=(0.3, 0, -1), curl=-6, lift=16
)
_fall = pose(STAND, pelvis=(-4, 0, 0), chest=(-8, 0, 0), neck=(4, 0, 0), head=(14, 0, 0), LR=_up)
arena_fall = keys(
    (
        0.00,
        pose(
            STAND,
            chest=(4, 0, 0),
            LR=dict(hand=(0.36, 0.80, 0.10), elbow=(0.8, 0, -1), fingers=(0.5, -0.6, 0.5), curl=0),
        ),
    ),
    (
        0.20,
        pose(
            _fall,
            move=(0, 0.02, 0),
            spine=(0, 6, 0),
            L=dict(hand=(0.44, 1.34, 0.12), foot=(0.05, 0.22, 0.12), step=(20, 8)),
            R=dict(foot=(0.05, 0.08, -0.20), step=(48, 8)),
        ),
    ),
    (
        0.42,
        pose(
            _fall,
            move=(0, 0.02, 0),
            spine=(0, -6, 0),
            head=(16, 0, 7),
            L=dict(hand=(0.36, 1.42, -0.03), foot=(0.05, 0.08, -0.20), step=(48, 8)),
            R=dict(hand=(0.45, 1.32, 0.13), foot=(0.05, 0.22, 0.12), step=(20, 8)),
        ),
    ),
    (
        0.66,
        pose(
            _fall,
            move=(0, 0.02, 0),
            spine=(0, 5, 0),
            head=(16, 0, -7),
            L=dict(hand=(0.45, 1.32, 0.12), foot=(0.06, 0.20, 0.08), step=(24, 8)),
            R=dict(hand=(0.36, 1.41, -0.02), foot=(0.06, 0.09, -0.16), step=(44, 8)),
        ),
    ),
    (
        1.0,
        pose(
            _fall,
            move=(0, 0.02, 0),
            head=(18, 0, 0),
            LR=dict(hand=(0.41, 1.37, 0.04)),
            L=dict(foot=(0.07, 0.14, -0.04), step=(34, 8)),
            R=dict(foot=(0.07, 0.17, 0.03), step=(28, 8)),
        ),
    ),
)

# --- seated: the pelvis sits behind the origin, the feet stand on the foot rest of a high chair ---
TABLE = dict(
    hand=(0.245, 0.905, 0.150), elbow=(1, -0.45, -1), fingers=(-0.12, -0.04, 1), back=(0.10, 1, 0), curl=8, lift=2
)
SEAT = pose(
    STAND,
    move=(0, -0.032, -0.465),
    pelvis=(-3, 0, 0),
    spine=(4, 0, 0),
    chest=(3, 0, 0),
    neck=(0, 0, 0),
    head=(-2, 0, 0),
    LR=dict(**TABLE, foot=(0.012, 0.235, -0.100), step=(0, 8), knee=(0.15, 1, 0.4)),
)


def idle(t, T=3.0):
    b, w = wave(t, T), wave(t, T, 0.2)
    p = pose(SEAT, chest=(3 - 1.7 * b, 0, 0), head=(-2 + 1.4 * b, 3 * w, 1.5 * b))
    for s, m in (('L', 1), ('R', -1)):
        p[s].update(lift=2 + 2 * b)
    return p


GUNREST = dict(
    hand=(0.120, 0.985, 0.235), elbow=(1, -0.8, -0.3), fingers=(-0.05, 0.42, 1), back=(1, 0, 0.05), curl=62, lift=3
)
GUNSEAT = pose(SEAT, R=GUNREST)


def idle_gun(t, T=3.0):
    p = idle(t, T)
    b = wave(t, T)
    p['R'].update(GUNREST)
    p['R']['hand'] = vec(*GUNREST['hand']) + vec(0, 0.006 * b, 0)
    return p


AIM = dict(hand=(0.085, 1.110, 0.395), elbow=(0.7, -1, 0), fingers=(0, 0.02, 1), back=(1, 0, 0), curl=62, lift=7)


def shot(turn=0.0):
    """Aimed on the first frame, recoil at once, lowered at the end. turn = degrees to his left."""
    y = lambda k: dict(
        pelvis=(-3, 0, 0), spine=(4, turn * 0.35 * k, 0), chest=(0, turn * 0.65 * k - 6, 0), head=(-2, 6, 0)
    )
    a = pose(SEAT, **y(1), R=AIM, L=dict(hand=(0.225, 0.905, 0.150)))
    return keys(
        (0.00, a),
        (
            0.07,
            pose(
                a,
                pelvis=(-6, 0, 0),
                chest=(-9, turn * 0.65 - 14, 0),
                head=(4, 10, 0),
                R=dict(hand=(0.105, 1.225, 0.300), fingers=(0, 0.95, 1), lift=14),
            ),
        ),
        (
            0.20,
            pose(
                a,
                pelvis=(-5, 0, 0),
                chest=(-6, turn * 0.65 - 11, 0),
                head=(1, 8, 0),
                R=dict(hand=(0.100, 1.190, 0.335), fingers=(0, 0.55, 1), lift=11),
            ),
        ),
        (0.42, pose(a, R=dict(hand=(0.085, 1.105, 0.392), fingers=(0, 0.0, 1)))),
        (0.85, a),
        (1.4, GUNSEAT),
    )


# Gun to the own temple; the shot is heard at 1.6 s.
_temple = pose(
    GUNSEAT,
    chest=(2, 0, 0),
    neck=(0, 0, 9),
    head=(2, 0, 12),
    R=dict(hand=(0.490, 1.310, 0.050), elbow=(1, -1, -0.2), fingers=(-1, 0.22, 0), back=(0, 0, 1), lift=14),
)
_jerk = pose(
    _temple,
    chest=(0, 0, 8),
    neck=(0, 0, 14),
    head=(6, 0, 22),
    R=dict(hand=(0.520, 1.300, 0.060), fingers=(-1, 0.70, 0.1), lift=16),
)
shoot_self = keys(
    (0.00, GUNSEAT),
    (0.55, _temple),
    (1.05, pose(_temple, head=(5, 0, 10), R=dict(hand=(0.485, 1.305, 0.050)))),
    (1.60, _temple),
    (1.68, _jerk),
    (1.90, pose(_temple, head=(8, 0, 8), R=dict(hand=(0.40, 1.10, 0.200), fingers=(-0.4, 0.3, 1), back=(1, 0, 0.4)))),
    (2.20, GUNSEAT),
)
_limp = dict(
    hand=(0.300, 0.720, -0.030), elbow=(0.6, 0, -1), fingers=(0.10, -1, 0.05), back=(1, 0, 0), curl=26, lift=-10
)
die = keys(
    (0.00, SEAT),
    (
        0.10,
        pose(
            SEAT,
            pelvis=(-6, 0, 0),
            spine=(0, 0, 0),
            chest=(-5, 8, 0),
            neck=(-8, 0, 0),
            head=(-18, 0, 0),
            LR=dict(
                hand=(0.330, 1.060, 0.190),
                fingers=(0.3, 0.7, 1),
                curl=-8,
                lift=12,
                foot=(0.03, 0.31, 0.00),
                step=(-22, 10),
            ),
        ),
    ),
    (
        0.34,
        pose(
            SEAT,
            pelvis=(-8, 0, 0),
            spine=(0, 0, -2),
            chest=(-5, 4, -3),
            neck=(2, 0, -4),
            head=(6, 0, -6),
            LR=dict(hand=(0.345, 0.860, 0.080), fingers=(0.3, -0.4, 0.8), curl=10, lift=0),
        ),
    ),
    (
        0.66,
        pose(
            SEAT,
            move=(0, -0.036, -0.440),
            pelvis=(-8, 0, -2),
            spine=(8, 0, -5),
            chest=(14, -4, -7),
            neck=(12, 0, -6),
            head=(22, -6, -10),
            LR=_limp,
        ),
    ),
    (
        0.84,
        pose(
            SEAT,
            move=(0, -0.036, -0.436),
            pelvis=(-8, 0, -2),
            spine=(6, 0, -5),
            chest=(11, -4, -7),
            neck=(9, 0, -6),
            head=(17, -7, -11),
            LR={**_limp, 'hand': (0.312, 0.722, 0.000)},
        ),
    ),
    (
        1.2,
        pose(
            SEAT,
            move=(0, -0.036, -0.436),
            pelvis=(-8, 0, -2),
            spine=(7, 0, -5),
            chest=(13, -4, -7),
            neck=(11, 0, -6),
            head=(21, -8, -12),
            LR=_limp,
        ),
    ),
)

# --- bomb -----------------------------------------------------------------
HOLD = dict(
    hand=(0.175, 0.955, 0.255), elbow=(1, -0.9, -0.5), fingers=(-0.35, 0.10, 1), back=(-0.05, -1, 0.1), curl=14, lift=3
)
_guard = dict(hand=(0.290, 0.880, 0.165), elbow=(1, -0.4, -0.8), fingers=(-0.3, 0.5, 1), back=(1, 0.2, 0), curl=10)
HOLDING = pose(STAND, move=(0, -0.022, 0), chest=(2, 0, 0), head=(6, 6, 0), R=HOLD, L=_guard)


def hold_bomb(t, T=1.5):
    b, q = wave(t, T), wave(t, T / 3)
    p = pose(HOLDING, move=(0, -0.024 - 0.008 * b, 0), chest=(1 - 2 * b, 0, 0), head=(6, 7 + 2 * b, 1.5 * q))
    p['R']['hand'] = vec(*HOLD['hand']) + vec(0.004 * q, 0.010 * b, 0)
    return p


throw_bomb = keys(
    (
        0.00,
        pose(
            STAND,
            move=(0, -0.030, 0.015),
            pelvis=(2, -8, 0),
            spine=(2, -8, 0),
            chest=(-2, -14, 0),
            head=(0, 22, 0),
            R=dict(
                hand=(0.260, 1.190, 0.160),
                elbow=(1, -0.5, -0.4),
                fingers=(0.1, 1, 0.35),
                back=(0.1, -0.3, -1),
                curl=4,
                lift=12,
                foot=(0, 0, -0.10),
                step=(16, 14),
            ),
            L=dict(
                hand=(0.200, 1.000, 0.320),
                elbow=(1, -0.6, 0),
                fingers=(-0.1, 0.3, 1),
                back=(0.4, 1, 0),
                curl=0,
                foot=(0, 0, 0.10),
            ),
        ),
    ),
    (
        0.10,
        pose(
            STAND,
            move=(0, -0.036, 0.060),
            pelvis=(8, 8, 0),
            spine=(8, 8, 0),
            chest=(6, 16, 0),
            head=(-12, -22, 0),
            R=dict(
                hand=(0.120, 1.180, 0.400),
                elbow=(1, -0.3, 0),
                fingers=(-0.1, 0.35, 1),
                back=(0, 1, -0.3),
                curl=-8,
                lift=16,
                foot=(0, 0, -0.10),
                step=(40, 14),
            ),
            L=dict(
                hand=(0.310, 0.860, 0.030),
                elbow=(1, 0, -1),
                fingers=(0.1, -0.5, 1),
                back=(1, 0.3, 0),
                foot=(0, 0, 0.10),
            ),
        ),
    ),
    (
        0.24,
        pose(
            STAND,
            move=(0, -0.044, 0.060),
            pelvis=(10, 12, 0),
            spine=(10, 8, 0),
            chest=(9, 16, 0),
            head=(-18, -24, 0),
            R=dict(
                hand=(0.020, 0.880, 0.330),
                elbow=(1, -0.1, 0.2),
                fingers=(-0.4, -0.7, 1),
                back=(0.3, 0.8, 0.6),
                curl=6,
                lift=6,
                foot=(0, 0, -0.10),
                step=(36, 14),
            ),
            L=dict(
                hand=(0.330, 0.830, -0.060),
                elbow=(1, 0, -1),
                fingers=(0.2, -0.8, 0.4),
                back=(1, 0.2, 0),
                foot=(0, 0, 0.10),
            ),
        ),
    ),
    (0.50, pose(STAND, move=(0, -0.012, 0))),
)


def idle_bomb(t, T=2.0):
    b, q = wave(t, T), wave(t, T / 2)
    p = pose(
        STAND,
        move=(0.012 * b, -0.026 - 0.010 * q, 0),
        spine=(2, 0, 0),
        chest=(1, 4 * b, 0),
        head=(2, 9 * b, 2 * q),
        LR=_guard,
    )
    for s, m in (('L', 1), ('R', -1)):
        p[s]['hand'] = vec(*_guard['hand']) + vec(0, 0.012 * q, 0.010 * m * b)
    return p


receive_bomb = keys(
    (
        0.00,
        pose(
            STAND,
            move=(0, -0.020, 0),
            chest=(-3, 0, 0),
            head=(-6, 0, 0),
            LR=dict(
                hand=(0.150, 1.080, 0.340),
                elbow=(1, -0.8, -0.2),
                fingers=(-0.1, 0.5, 1),
                back=(0.3, -0.8, 0.4),
                curl=-4,
            ),
        ),
    ),
    (
        0.12,
        pose(
            HOLDING,
            move=(0, -0.060, -0.030),
            pelvis=(-3, 0, 0),
            chest=(-4, 0, 0),
            head=(10, 5, 0),
            R=dict(hand=(0.170, 0.900, 0.200)),
            L=dict(hand=(0.200, 0.930, 0.250)),
        ),
    ),
    (0.30, pose(HOLDING, move=(0, -0.012, 0), R=dict(hand=(0.175, 0.985, 0.265)))),
    (0.50, HOLDING),
)
_flat = dict(hand=(0.440, 1.330, -0.020), elbow=(0.4, -1, -0.2), fingers=(0.8, 0.6, 0), back=(0, 0, -1), curl=14)
die_bomb = keys(
    (0.00, HOLDING),
    (
        0.10,
        pose(
            STAND,
            move=(0, 0.06, -0.10),
            pelvis=(-18, 0, 0),
            chest=(-8, 0, 0),
            head=(-10, 0, 0),
            LR=dict(hand=(0.43, 1.20, 0.14), fingers=(0.6, 0.5, 0.6), curl=-8, foot=(0.03, 0.10, 0.10), step=(-14, 10)),
        ),
    ),
    (
        0.38,
        pose(
            STAND,
            move=(0, 0.02, -0.36),
            pelvis=(-58, 0, 0),
            spine=(8, 0, 0),
            chest=(6, 0, 0),
            neck=(8, 0, 0),
            head=(10, 0, 0),
            LR=dict(
                hand=(0.42, 1.34, 0.12),
                fingers=(0.5, 1, 0.2),
                foot=(0.05, 0.46, 0.02),
                step=(-48, 12),
                knee=(0.2, 1, 0.6),
            ),
        ),
    ),
    (
        0.62,
        pose(
            STAND,
            move=(0, -0.455, -0.52),
            pelvis=(-86, 0, 0),
            spine=(4, 0, 0),
            chest=(2, 0, 0),
            neck=(8, 0, 0),
            head=(14, 0, 0),
            LR=dict(**_flat, foot=(0.07, 0.33, -0.10), step=(-70, 16), knee=(0.3, 1, 0.2)),
        ),
    ),
    (
        0.80,
        pose(
            STAND,
            move=(0, -0.430, -0.52),
            pelvis=(-84, 0, 0),
            spine=(4, 0, 0),
            chest=(3, 0, 0),
            neck=(10, 0, 0),
            head=(16, 0, 0),
            LR=dict(**_flat, foot=(0.08, 0.262, -0.09), step=(-78, 20), knee=(0.3, 1, 0.2)),
        ),
    ),
    (
        1.2,
        pose(
            STAND,
            move=(0, -0.455, -0.52),
            pelvis=(-87, 0, 0),
            spine=(3, 0, 0),
            chest=(2, 0, 0),
            neck=(8, 0, 0),
            head=(12, 8, 0),
            LR=dict(**_flat, foot=(0.08, 0.250, -0.08), step=(-80, 24), knee=(0.3, 1, 0.2)),
        ),
    ),
)

CLIPS = {  # name: (seconds, motion)
    'Idle': (3.0, idle),
    'IdleGun': (3.0, idle_gun),
    'Shoot': (1.4, shot()),
    'ShootLeft': (1.4, shot(45)),
    'ShootRight': (1.4, shot(-45)),
    'ShootSelf': (2.2, shoot_self),
    'Die': (1.2, die),
    'ShopPreview': (3.0, shop_preview),
    'ArenaStand': (2.4, arena_stand),
    'ArenaWalk': (RUN, arena_walk),
    'ArenaFall': (1.0, arena_fall),
    'IdleBomb': (2.0, idle_bomb),
    'HoldBomb': (1.5, hold_bomb),
    'ReceiveBomb': (0.5, receive_bomb),
    'ThrowBomb': (0.5, throw_bomb),
    'DieBomb': (1.2, die_bomb),
}


def bake(scale, rise=0.0):
    for name, (length, fn) in CLIPS.items():
        n = int(round(length * 30))
        t = np.linspace(0, length, n + 1)
        r = [solve(fn(x)) for x in t]
        yield name, t, np.array([a for a, _ in r]), (np.array([b for _, b in r]) + vec(0, rise, 0)) * scale
