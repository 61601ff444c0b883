"""The skeleton (names, positions, axes), skin weights as a function of position, and inverse kinematics."""

import numpy as np
from studio.patterns import smooth_step
from studio.solids import length, unit, vec

A = np.radians(28)  # bind pose: arms 28 degrees below level
ARM = vec(np.cos(A), -np.sin(A), 0)
UPPER, FORE, HAND = 0.242, 0.222, 0.128
SHOULDER = vec(0.158, 1.095, -0.005)
ELBOW = SHOULDER + ARM * UPPER
WRIST = ELBOW + ARM * FORE
KNUCKLE = WRIST + ARM * HAND
HIP, KNEE, ANKLE, TOE = (
    vec(0.094, 0.612, 0),
    vec(0.104, 0.352, 0.010),
    vec(0.109, 0.095, -0.012),
    vec(0.112, 0.035, 0.125),
)

HEADSIZE = 1.25
HEAD = vec(0, 1.47, 0)  # centre of the skull in head units
HEADAT = vec(0, 1.446, 0.010)  # position of that centre on the body
LIDS, BROWS, MOUTH = vec(0.073, 1.446, 0.118), vec(0.078, 1.490, 0.030), vec(0, 1.358, 0.105)  # in head units


def _frame(y, z):  # columns: local x, y, z axes in model space
    y = unit(y)
    z = unit(z - y * (z @ y))
    return np.stack([np.cross(y, z), y, z], 1)


BONES = []  # (name, parent, place, 3x3 frame)


def _bone(n, parent, at, frame=None):
    BONES.append((n, parent, np.array(at, float), np.eye(3) if frame is None else frame))


_bone('Root', None, (0, 0, 0))
_bone(' Pelvis', 'Root', (0, 0.660, 0))
_bone(' Spine', ' Pelvis', (0, 0.76, 0))
_bone('chest', ' Spine', (0, 0.91, 0))
_bone(' Neck', 'chest', (0, 1.135, -0.005))
_bone('head', ' Neck', (0, 1.200, 0))
for s, m in (('L', 1), ('R', -1)):
    k = vec(m, 1, 1)
    up = vec(0, 1, 0)
    hand = ' L Hand' if m > 0 else 'hand_right'
    f = _frame(ARM * k, up)  # +y towards the fingers, +z out of the back of the hand
    _bone(f'Bip01 {s} Clavicle', 'chest', vec(0.04, 1.085, -0.005) * k, _frame(vec(m, 0, 0), up))
    _bone(f' {s} UpperArm', f'Bip01 {s} Clavicle', SHOULDER * k, f)
    _bone(f' {s} ForeArm', f' {s} UpperArm', ELBOW * k, f)
    _bone(hand, f' {s} ForeArm', WRIST * k, f)
    _bone(f' {s} Finger', hand, KNUCKLE * k, f)
for name, at in ((' L Lid', LIDS), (' R Lid', LIDS), (' L Brow', BROWS), (' R Brow', BROWS), ('mouth', MOUTH)):
    _bone(name, 'head', (at * vec(-1 if 'R' in name else 1, 1, 1) - HEAD) * HEADSIZE + HEADAT)
for s, m in (('L', 1), ('R', -1)):
    k = vec(m, 1, 1)
    fw = vec(0, 0, 1)
    _bone(f' {s} Thigh', ' Pelvis', HIP * k, _frame((KNEE - HIP) * k, fw))
    _bone(f' {s} Calf', f' {s} Thigh', KNEE * k, _frame((ANKLE - KNEE) * k, fw))
    _bone(f' {s} Foot', f' {s} Calf', ANKLE * k, _frame((TOE - ANKLE) * k, vec(0, 1, 0)))
    _bone(f' {s} Toe0', f' {s} Foot', TOE * k, _frame(vec(0, 0, 1), vec(0, 1, 0)))
NAMES = [b[0] for b in BONES]
INDEX = {n: i for i, n in enumerate(NAMES)}
PARENT = [INDEX.get(b[1], -1) if b[1] else -1 for b in BONES]
PLACE = np.array([b[2] for b in BONES])
FRAME = np.array([b[3] for b in BONES])


def field(fig, p, kind):
    """Skin weights (points, bones) by position alone, so that clothes and the body below them move together. kind:
    head, brows, arm (sleeves and hands: no weight on the trunk) or body."""
    n = len(p)
    w = np.zeros((n, len(NAMES)))
    I = INDEX
    y = p[:, 1]
    q = np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)
    left = p[:, 0] >= 0
    if kind == 'brows':
        w[:, I[' L Brow']] = left
        w[:, I[' R Brow']] = ~left
        return w
    if kind == 'head':
        a = smooth_step(1.09, 1.145, y)
        b = smooth_step(1.14, 1.20, y)  # chest, neck, head: only the hidden neck bends
        w[:, I['chest']] = 1 - a
        w[:, I[' Neck']] = a * (1 - b)
        w[:, I['head']] = a * b
        return w
    t = fig.torso(p)
    arm = np.full(n, float(kind == 'arm'))
    leg = smooth_step(-0.060, 0.060, t - fig.leg(p) + 0.015 - smooth_step(0.51, 0.67, y) * 0.05)
    leg = np.maximum(leg, smooth_step(0.57, 0.51, y)) * (arm < 0.5)
    shoulder = (1 - arm) * 0.85 * smooth_step(0.16, 0.06, length(q - SHOULDER))
    core = (1 - arm - shoulder) * (1 - leg)
    s1 = smooth_step(0.67, 0.83, y)
    s2 = smooth_step(0.81, 0.97, y)
    w[:, I[' Pelvis']] = core * (1 - s1)
    w[:, I[' Spine']] = core * s1 * (1 - s2)
    w[:, I['chest']] = core * s1 * s2
    a = (q - SHOULDER) @ ARM
    e = smooth_step(UPPER - 0.080, UPPER + 0.080, a)
    h = smooth_step(UPPER + FORE - 0.030, UPPER + FORE + 0.022, a)
    f = smooth_step(UPPER + FORE + HAND - 0.030, UPPER + FORE + HAND + 0.022, a)
    th = (q - WRIST) @ vec(0, 0, 1)
    f = f * (
        1 - smooth_step(0.055, 0.070, th) * smooth_step(HAND + 0.045, HAND + 0.01, a - UPPER - FORE)
    )  # the thumb stays with the hand
    k = smooth_step(KNEE[1] + 0.055, KNEE[1] - 0.055, y)
    an = smooth_step(ANKLE[1] + 0.045, ANKLE[1] - 0.005, y)
    toe = smooth_step(0.07, 0.135, p[:, 2]) * an
    for s, m in (('L', left), ('R', ~left)):
        hand = ' L Hand' if s == 'L' else 'hand_right'
        A = arm * m
        w[:, I[f'Bip01 {s} Clavicle']] = shoulder * m
        w[:, I[f' {s} UpperArm']] = A * (1 - e)
        w[:, I[f' {s} ForeArm']] = A * e * (1 - h)
        w[:, I[hand]] = A * e * h * (1 - f)
        w[:, I[f' {s} Finger']] = A * e * h * f
        x = smooth_step(-0.02, 0.02, p[:, 0])
        x = x if s == 'L' else 1 - x
        L = (1 - arm) * leg * x
        w[:, I[f' {s} Thigh']] = L * (1 - k)
        w[:, I[f' {s} Calf']] = L * k * (1 - an)
        w[:, I[f' {s} Foot']] = L * k * an * (1 - toe)
        w[:, I[f' {s} Toe0']] = L * k * an * toe
    return w / w.sum(1, keepdims=True)


def top4(w):
    j = np.argsort(-w, 1)[:, :4]
    v = np.take_along_axis(w, j, 1)
    v[v < 0.004] = 0
    v /= v.sum(1, keepdims=True)
    return np.where(v > 0, j, 0), v


# --- posing: everything in model space of the bind pose --------------------
def turn(axis, deg):
    a = unit(axis)
    t = np.radians(deg)
    K = np.array([[0, -a[2], a[1]], [a[2], 0, -a[0]], [-a[1], a[0], 0]])
    return np.eye(3) + np.sin(t) * K + (1 - np.cos(t)) * K @ K


def lean(v):
    """(forward, to the left turn, to the left side) degrees -> rotation."""
    return turn((0, 1, 0), v[1]) @ turn((1, 0, 0), v[0]) @ turn((0, 0, 1), -v[2])


def basis(y, x):
    y = unit(y)
    x = unit(x - y * (x @ y))
    return np.stack([x, y, np.cross(x, y)], 1)


def carry(y0, x0, y1, x1):
    return basis(y1, x1) @ basis(y0, x0).T  # rotation from one pair of directions to another


def bend(a, b, at, to, hint):
    """Two-bone inverse kinematics: directions of both bones and the hinge axis."""
    v = to - at
    d = np.clip(np.linalg.norm(v), abs(a - b) + 0.004, (a + b) * 0.998)
    v = unit(v)
    t = unit(hint - v * (hint @ v))
    x = (a * a - b * b + d * d) / (2 * d)
    h = np.sqrt(max(a * a - x * x, 0))
    e = v * x + t * h
    return e / a, unit(v * d - e), np.cross(t, v)


def solve(p):
    """Pose record -> (local rotations, pelvis place). Arm targets live in chest space, feet in model space.
    whirl, rise: how far the whole person turns (degrees) and stands above the ground; face: a turn for each of its bones; move; pelvis, spine, chest, neck, head = (forward, turn, side) degrees; for L and R: hand (place), elbow (hint), fingers and back (directions), curl (degrees), lift (shoulder, degrees), plant (1: hand in model space), foot (ball of the foot), step (pitch, yaw), knee (hint)."""
    D = [np.eye(3)] * len(NAMES)
    P = PLACE.copy()
    I = INDEX

    def put(n, d, at=None):
        i = I[n]
        D[i] = d
        P[i] = at if at is not None else P[PARENT[i]] + D[PARENT[i]] @ (PLACE[i] - PLACE[PARENT[i]])

    put(' Pelvis', lean(p['pelvis']), PLACE[1] + p['move'])
    for n, k in ((' Spine', 'spine'), ('chest', 'chest'), (' Neck', 'neck'), ('head', 'head')):
        put(n, D[PARENT[I[n]]] @ lean(p[k]))
    for n, turned in p.get('face', {}).items():
        put(n, D[I['head']] @ turned)
    C, O = D[I['chest']], P[I['chest']]
    for s, m in (('L', 1), ('R', -1)):
        k = vec(m, 1, 1)
        hand = ' L Hand' if m > 0 else 'hand_right'
        arm = ARM * k
        g = p[s]
        put(f'Bip01 {s} Clavicle', C @ turn((0, 0, 1), m * g['lift']))
        put(f' {s} UpperArm', C)
        S = P[I[f' {s} UpperArm']]
        free = C * (1 - g['plant']) + np.eye(3) * g['plant']  # a planted hand does not turn with the chest
        to = O + C @ (g['hand'] * k - PLACE[I['chest']])
        to += (g['hand'] * k - to) * g['plant']
        u, f, n = bend(UPPER, FORE, S, to, C @ (g['elbow'] * k))
        n0 = np.cross(vec(0, 0, -1), arm)
        D[I[f' {s} UpperArm']] = carry(arm, n0, u, n)
        put(f' {s} ForeArm', carry(arm, n0, f, n))
        back = np.cross(vec(0, 0, 1), ARM) * k
        H = carry(arm, back, free @ (g['fingers'] * k), free @ (g['back'] * k))
        W = D[I[f' {s} ForeArm']]
        r = W.T @ H
        q = np.array([r[2, 1] - r[1, 2], r[0, 2] - r[2, 0], r[1, 0] - r[0, 1]]) @ arm
        tw = 2 * np.arctan2(q, 1 + np.trace(r))
        tw = (tw + np.pi) % (2 * np.pi) - np.pi
        D[I[f' {s} ForeArm']] = W @ turn(arm, np.degrees(tw) * 0.6)
        D[I[f' {s} UpperArm']] = D[I[f' {s} UpperArm']] @ turn(
            arm, np.degrees(tw) * 0.15
        )  # spreads the twist along the forearm; at the wrist alone it would pinch the skin
        put(hand, H)
        put(f' {s} Finger', H @ turn(FRAME[I[hand]][:, 0], -g['curl']))
        t, yaw = g['step']
        Ff = turn((0, 1, 0), yaw * m) @ turn((1, 0, 0), t)
        ball = TOE * vec(m, 0, 1)
        ank = ANKLE * k
        to = (g['foot'] * k + ball) + Ff @ (ank - ball)
        put(f' {s} Thigh', np.eye(3))
        A = P[I[f' {s} Thigh']]
        a0, b0 = (KNEE - HIP) * k, (ANKLE - KNEE) * k
        u, f, n = bend(np.linalg.norm(a0), np.linalg.norm(b0), A, to, g['knee'] * k)
        x0 = vec(1, 0, 0)
        D[I[f' {s} Thigh']] = carry(a0, x0, u, n)
        put(f' {s} Calf', carry(b0, x0, f, n))
        put(f' {s} Foot', Ff)
        put(f' {s} Toe0', Ff @ turn((1, 0, 0), -max(t, 0) * 0.8 if g['foot'][1] < 0.03 else 0))
    whirl = turn((0, 1, 0), p.get('whirl', 0))
    D[1:] = [whirl @ d for d in D[1:]]  # clips have no track of the root
    W = [D[i] @ FRAME[i] for i in range(len(NAMES))]
    return np.array([W[i] if PARENT[i] < 0 else W[PARENT[i]].T @ W[i] for i in range(len(NAMES))]), whirl @ P[1] + vec(0, p.get('rise', 0), 0)
